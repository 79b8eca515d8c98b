namespace Veyra.Match3;

// The board's steps that make the player's move.
partial class BoardUI
{
    async Task PerformTileSwap(TileSwap swap, CancellationToken cancel)
    {
        await WaitAllAnimationsComplete(cancel);
        if (!swap.IsValid(BoardState) || !boardController.SwapTiles(swap))
        {
            // Back to where the board has them: that may have moved them since the swap began.
            MoveView(swap.TileA, swap.TileA.Position);
            if (swap.TileB is { } other) MoveView(other, other.Position);
            await WaitAllAnimationsComplete(cancel);
            boardController.UpdateBoard();
            pendingSwap = null;
            return;
        }
        TellMoveMade();
        restrictedSwapTiles = null;
        pendingSwap = null;
    }

    /// <summary>A tap applies the booster that is armed, else it sets off the tile if that kind can be tapped.</summary>
    async Task PerformTileTap(Int2 position, CancellationToken cancel)
    {
        await WaitAllAnimationsComplete(cancel);
        bool isApplied = !boosterService.BoosterIsActive && boosterService.GetActiveBoosterArchetype() is { } booster
            && await booster.ApplyBooster(position, boardController, cancel);
        if (!isApplied)
        {
            if (!BoardState.Tiles.Contains(position) || BoardState.Tiles[position] is not { } tile || !tile.TileArchetype.CanTap(tile))
            {
                boardController.UpdateBoard();
                pendingTap = null;
                return;
            }
            boardController.TapTile(tile);
        }
        TellMoveMade();
        restrictedTapTile = null;
        pendingTap = null;
    }

    void TellMoveMade()
    {
        if (!firstMoveMade)
        {
            firstMoveMade = true;
            FirstMoveMade?.Invoke();
        }
        MoveMade?.Invoke();
    }
}
