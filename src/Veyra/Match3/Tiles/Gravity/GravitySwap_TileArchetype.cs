using Larkspur.Events;

namespace Veyra.Match3;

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
