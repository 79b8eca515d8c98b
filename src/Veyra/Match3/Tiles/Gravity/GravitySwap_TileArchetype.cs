using Larkspur.Events;

namespace Veyra.Match3;

public class GravitySwap_TileArchetype : TileArchetype<GravitySwap_Tile>
{
    protected override void OnTileMatchedAdjacent(GravitySwap_Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState) =>
        SwapGravity(_tile, _boardState);

    protected override void OnTileDamaged(GravitySwap_Tile _tile, int _amount, BoardState _boardState)
    {
        _tile.ResetHealth();
        SwapGravity(_tile, _boardState);
    }

    void SwapGravity(GravitySwap_Tile tile, BoardState boardState)
    {
        var direction = tile.SwapGravityDirection;
        var previous = boardState.Positioning.GetCellAtPosition(tile.Position, true)?.Gravity ?? direction;
        if (direction != Direction.Down) boardState.Positioning.SetNonStandardGravity();
        foreach (var cell in boardState.Cells.Items) cell?.SetGravity(direction, boardState);
        if (previous == direction) return;
        tile.RunAnimation(new(AnimationType.GravitySwap, tile), null, boardState);
        if (boardState.IsWatched) EventManager.Fire("GravitySwapGoalCollected", this);
    }
}
