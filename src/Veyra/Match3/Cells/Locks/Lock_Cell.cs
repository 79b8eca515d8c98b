namespace Veyra.Match3;

/// <summary>A lock or a police tape, with the tile that it holds.</summary>
public class Lock_Cell(ICellArchetype _archetype, Int3 _position, Int2 _size, Direction _gravity, int _health, Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, _size, _gravity, _health, _levelCell)
{
    /// <summary>The tile it holds, if any.</summary>
    public Tile? LockedTile;

    /// <inheritdoc/>
    protected internal override void OnBoardCopied(BoardCopy _copy)
    {
        base.OnBoardCopied(_copy);
        LockedTile = _copy.Of(LockedTile);
    }
}
