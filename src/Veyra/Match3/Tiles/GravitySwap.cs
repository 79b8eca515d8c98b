using Larkspur.Events;

namespace Veyra.Match3;

/// <summary>Turns the gravity of the whole board to its own direction when it is hit.</summary>
public sealed class GravitySwap_Tile(Direction _swapGravityDirection, ITileArchetype _archetype, Int2 _position, int _health, Int2 _size,
    Match3Level.LevelTile _levelTile)
    : Tile(_archetype, _position, _health, _size, _levelTile)
{
    public readonly Direction SwapGravityDirection = _swapGravityDirection;
}

/// <summary>Gravity swaps: a match beside one or a hit makes all tiles of the board fall its way. They stay.</summary>
public class GravitySwap_TileArchetype : ReactingTileArchetype<GravitySwap_Tile>
{
    protected override void React(GravitySwap_Tile _tile, BoardState _boardState)
    {
        var direction = _tile.SwapGravityDirection;
        var previous = _boardState.Positioning.GetCellAtPosition(_tile.Position, true)?.Gravity ?? direction;
        if (direction != Direction.Down) _boardState.Positioning.SetNonStandardGravity();
        foreach (var cell in _boardState.Cells.Items) cell?.SetGravity(direction, _boardState);
        if (previous == direction) return;
        _tile.RunAnimation(new(AnimationType.GravitySwap, _tile), null, _boardState);
        if (_boardState.IsWatched) EventManager.Fire("GravitySwapGoalCollected", this);
    }
}

public class GravitySwap_TileFactory : Standard_TileFactory
{
    [Authored] internal Direction swapGravityDirection;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new GravitySwap_Tile(swapGravityDirection, TileArchetype, _position, StartingHealth, Size, _levelTile);
}
