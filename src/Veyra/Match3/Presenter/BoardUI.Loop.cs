using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Match3;

// One tick after the other, each when the views allow it. When the board rests, the player's move.
partial class BoardUI
{
    const float SecondsBeforeShuffle = 1;

    readonly Func<bool> areAllViewsFinished;

    /// <summary>Plays the board until it is cancelled or gone.</summary>
    public async Task RunGame(CancellationToken _cancel)
    {
        try
        {
            while (!IsContainerGone && !_cancel.IsCancellationRequested)
            {
                await UpdateBoard(_cancel);
                if (_cancel.IsCancellationRequested) break;
                if (BoardState.AtRest && !gameComplete && !boosterService.BoosterIsActive) await WaitPlayerMove(_cancel);
                if (_cancel.IsCancellationRequested) break;
                ValidateViews();
                CheckAutoWin();
            }
            DestroyBoard();
        }
        catch (OperationCanceledException) { }
        catch (Exception error)
        {
            EngineLog.Exception(error, this);
            throw;
        }
    }

    /// <summary>One step: the player's move if there is one, else a tick.</summary>
    async ValueTask UpdateBoard(CancellationToken cancel)
    {
        await Wait.NextFrame(CancellationToken.None);
        if (pendingSwap is { } swap) await PerformTileSwap(swap, cancel);
        else if (pendingTap is { } tap) await PerformTileTap(tap, cancel);
        else boardController.UpdateBoard();
        movePossible.MarkDirty();
        if (cancel.IsCancellationRequested) return;
        RefreshActiveViews();
        await WaitAllAnimationsComplete(cancel);
    }

    async Task WaitPlayerMove(CancellationToken cancel)
    {
        forceNextTick = false;
        EventManager.Fire(this, new BoardAtRestEvent());
        boardController.ClearCombo();
        if (boosterService.BoostersAreQueuedForApplication) boosterService.ApplyMidLevelPendingBoosters();
        if (!MovePossible && pendingSwap is null && pendingTap is null) await ShuffleBoard(cancel);
        else if (SimulatingWithAI && inputEnabled && !gameComplete && boardController.TurnsRemaining > 0 && boardController.GameState == Match3GameState.InProgress)
            await SimulateAIMove(cancel);
        else await WaitUserInput(cancel);
    }

    async Task WaitUserInput(CancellationToken cancel)
    {
        BeginHints();
        while (!cancel.IsCancellationRequested && !SimulatingWithAI && !forceNextTick && !gameComplete && MovePossible && BoardState.AtRest
            && pendingSwap is null && pendingTap is null && !ValidateViews())
        {
            if (IsHintDue()) await ShowNextHint(cancel);
            if (cancel.IsCancellationRequested) return;
            boardController.UpdateBoard();
            RefreshActiveViews();
            await Wait.NextFrame(cancel);
        }
    }

    async Task ShuffleBoard(CancellationToken cancel)
    {
        EngineLog.Info("No moves possible, shuffling");
        await Wait.Seconds(SecondsBeforeShuffle, CancellationToken.None);
        if (IsContainerGone || cancel.IsCancellationRequested) return;
        bool succeeded = BoardState.Moves.ShuffleUntilPossibleMove();
        foreach (var (tile, view) in activeTileViews)
            if (tile.TileArchetype.SwapType == TileSwapType.SwapMatch) view.ViewArchetype.OnShuffled(tile, view.ViewData, boardController);
        await WaitAllAnimationsComplete(cancel);
        if (succeeded) return;
        EngineLog.Error($"No moves found in any shuffle, attempting to replace random tile with bomb (level: {boardController.Level.Name} - {Service.TryGet<IMatch3Player>()?.Match3Level ?? 0})");
        Service.Get<Match3InvalidStateRecoveryService>().RecoverNoPossibleMovesState();
    }

    /// <summary>For testers: wins the level at once.</summary>
    void CheckAutoWin()
    {
        if (Service.TryGet<Match3Service>() is not { AutoWin: true, IsPlayingLevel: true }) return;
        boardController.SetRemainingTurns(1);
        Service.TryGet<IFTUEService>()?.CancelFTUE(true, true);
        foreach (var goal in boardController.Goals) goal.InstantlyCompleteGoal();
    }

    ValueTask WaitAllAnimationsComplete(CancellationToken cancel) => Wait.Until(areAllViewsFinished, cancel);
}
