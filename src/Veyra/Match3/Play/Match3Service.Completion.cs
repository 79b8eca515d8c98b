using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Match3;

// How a level ends: with the bonus for the moves that are left, or without moves.
partial class Match3Service
{
    /// <summary>What the level that was won last has paid.</summary>
    public int RewardedCoins { get; private set; }

    /// <inheritdoc cref="RewardedCoins"/>
    public int RewardedStars { get; private set; }

    /// <summary>The player's coins, with what the last level has paid.</summary>
    public int NewCoins { get; private set; }

    /// <summary>Moves that were left when the last level was decided, before they became bombs.</summary>
    public int TurnsToSpare { get; private set; }

    /// <summary>Looked at once a frame, while a level is played.</summary>
    public void CheckGameComplete()
    {
        if (!IsPlayingLevel || BoardController is not { } controller || BoardUI is not { } board || controller.Level.TurnCount < 1) return;
        bool isDecided = controller.GameState != Match3GameState.InProgress;
        if (!isDecided && !(controller.BoardState.AtRest && board.GoalUI is { AllGoalsShownCompleted: true })) return;
        EngineLog.Info($"Completing game because: {(isDecided ? "Game state is no longer in progress" : "Goals are displaying as complete and board is at rest")}");
        IsPlayingLevel = false;
        TurnsToSpare = controller.TurnsRemaining;
        board.ToggleGameComplete();
        FSM_Match3.FSM.ChangeState("EndOfRound");
    }

    /// <summary>Pays the bonus of a won level, then shows the result.</summary>
    public async Task CompleteLevelAsync()
    {
        if (BoardController is not { } controller) return;
        bool isWon = controller.GameState != Match3GameState.GameLost;
        if (isWon)
        {
            EventManager.Fire(this, new EORStartedEvent());
            int coins = await controller.RunEndOfRoundBonusSequence(Service.Get<Match3BoosterService>().BoosterTileLibrary, false, controller.BoardCancelTokenSource.Token);
            if (controller != BoardController) return;      // the level was left meanwhile
            RewardedCoins = coins + VeyraServerSettings.Settings.Match3Settings.CompleteLevelCoins;
            RewardedStars = 1;
            NewCoins += RewardedCoins;
            BoardUI?.CurrencyUI?.SetMaxCurrency(RewardedCoins);
            Match3Level++;
        }
        FSM_Match3.FSM.ChangeState(isWon ? "Rewards" : "OutOfMoves");
    }
}
