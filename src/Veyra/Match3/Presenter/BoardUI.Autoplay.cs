namespace Veyra.Match3;

// The game can play a level by itself.
partial class BoardUI
{
    /// <summary>By what it chooses its moves; null leaves them to the player.</summary>
    public AIMoveSearchType? AISimulateStrategy { get; set; }

    /// <summary>It waits for the space key before each move.</summary>
    public bool AIWaitForSpaceKeyDown { get; set; }

    public bool SimulatingWithAI => AISimulateStrategy is not null;

    async Task SimulateAIMove(CancellationToken cancel)
    {
        if (AISimulateStrategy is null) throw new InvalidOperationException("No AI simulation strategy set");
        while (AIWaitForSpaceKeyDown && SimulatingWithAI && !Input.WasPressed(Key.Space)) await Wait.NextFrame(cancel);
        if (AISimulateStrategy is not { } strategy) return;
        var found = await FindAIMove(strategy);
        if (boardController.TurnsRemaining < 1 || cancel.IsCancellationRequested) return;
        if (found is not { } move)
        {
            EngineLog.Error("No AI move possible");
            return;
        }
        if (move.Type == AIMove.MoveType.TapTile) pendingTap = move.TileA;
        else
        {
            var tileA = BoardState.Tiles[move.TileA]
                ?? throw new InvalidOperationException($"Invalid AI move, no tile found at position: int2({move.TileA.X}, {move.TileA.Y})");
            pendingSwap = SwapOf(tileA, move.TileB);
            ShowSwap(pendingSwap);
            await WaitAllAnimationsComplete(cancel);
        }
        AIMoveMade?.Invoke(move);
    }
}
