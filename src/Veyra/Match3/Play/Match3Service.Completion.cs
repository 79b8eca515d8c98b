using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Match3;

// How a level ends: with the bonus for the moves that are left, or without moves.
partial class Match3Service
{
    TaskCompletionSource<bool> levelEnded = new();

    /// <summary>Looked at once a frame.</summary>
    void CheckGameComplete()
    {
        if (!IsPlayingLevel || BoardController is not { } controller || BoardUI is not { } board || controller.Level.TurnCount < 1) return;
        bool isDecided = controller.GameState != Match3GameState.InProgress;
        if (!isDecided && !(controller.BoardState.AtRest && board.GoalUI is { AllGoalsShownCompleted: true })) return;
        EngineLog.Info($"Completing game because: {(isDecided ? "Game state is no longer in progress" : "Goals are displaying as complete and board is at rest")}");
        IsPlayingLevel = false;
        board.ToggleGameComplete();
        CompleteLevel(controller).Forget();
    }

    async Task CompleteLevel(BoardController controller)
    {
        bool isWon = controller.GameState != Match3GameState.GameLost;
        if (isWon)
        {
            EventManager.Fire(this, new EORStartedEvent());
            int coins = await controller.RunEndOfRoundBonusSequence(Service.Get<Match3BoosterService>().BoosterTileLibrary, false, controller.BoardCancelTokenSource.Token);
            BoardUI?.CurrencyUI?.SetMaxCurrency(coins + VeyraServerSettings.Settings.Match3Settings.CompleteLevelCoins);
        }
        levelEnded.TrySetResult(isWon);
    }
}
