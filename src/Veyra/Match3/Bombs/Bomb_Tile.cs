namespace Veyra.Match3;

/// <summary>A bomb of any kind.</summary>
public class Bomb_Tile(BombType _bombType, ITileArchetype _tileArchetype, Int2 _position, int _health, Match3Level.LevelTile _levelTile)
    : TappableTile(_tileArchetype, _position, _health, _levelTile)
{
    public readonly BombType BombType = _bombType;

    /// <summary>Has gone off; set once.</summary>
    public bool Exploded;
}
