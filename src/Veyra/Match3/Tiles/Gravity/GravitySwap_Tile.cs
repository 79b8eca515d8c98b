namespace Veyra.Match3;

/// <summary>Turns the gravity of the whole board to its own direction when it is hit.</summary>
public sealed class GravitySwap_Tile(Direction _swapGravityDirection, ITileArchetype _archetype, Int2 _position, int _health, Int2 _size, Match3Level.LevelTile _levelTile)
    : Tile(_archetype, _position, _health, _size, _levelTile)
{
    public readonly Direction SwapGravityDirection = _swapGravityDirection;
}
