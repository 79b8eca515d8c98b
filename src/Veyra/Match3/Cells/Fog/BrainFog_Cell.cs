namespace Veyra.Match3;

/// <summary>A square over which fog comes and goes.</summary>
public class BrainFog_Cell(ICellArchetype _archetype, Int3 _position, Int2 _size, Direction _gravity, int _health, Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, _size, _gravity, _health, _levelCell)
{
    /// <summary>Moves since the fog was last cleared.</summary>
    public int ClearedCounter;

    public bool FogActive;

    /// <summary>The tile in the fog, if any.</summary>
    public Tile? LockedTile;

    /// <inheritdoc/>
    protected internal override void OnBoardCopied(BoardCopy _copy)
    {
        base.OnBoardCopied(_copy);
        LockedTile = _copy.Of(LockedTile);
    }
}
