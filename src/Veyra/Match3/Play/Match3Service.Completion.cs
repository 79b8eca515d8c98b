using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Ads;
using Veyra.Core;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Server;
using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

// How a level ends: won, with a bonus for the remaining moves, or out of moves, with the offer of a continue.
// A win's reward is calculated here and shown at once. The "New" values predict the balances that the server will return.
partial class Match3Service
{
    static readonly PrimaryFTUESectionId[] firstWins =
    [
        PrimaryFTUESectionId.b_Match3LevelOneCompleted,
        PrimaryFTUESectionId.b_Match3LevelTwoCompleted,
        PrimaryFTUESectionId.b_Match3LevelThreeCompleted,
    ];

    CancellationTokenSource cancelEOR = new();

    /// <summary>The total price of continues that the server is still charging.</summary>
    int creditsBeingCharged;

    /// <summary>The last win's reward, which its panel sends flying to the purse.</summary>
    public MoneyOnItsWay? Fee { get; private set; }

    public int RewardedCoins { get; private set; }

    public int RewardedStars { get; private set; }

    /// <summary>The medals of endless levels.</summary>
    public int RewardedCrowns { get; private set; }

    public int RewardedSeasonPassPoints { get; private set; }

    /// <summary>Grows during the level.</summary>
    [NotAuthored] public int RewardedCasadePoints { get; set; }

    public int RewardPiggyBankCoinTokens { get; private set; }

    public int NewCoins { get; private set; }

    public int NewStars { get; private set; }

    public int NewCrowns { get; private set; }

    public int NewSeasonPassPoints { get; private set; }

    public int NewCasadePoints { get; private set; }

    /// <summary>The streak has grown, and the player hasn't seen it yet.</summary>
    [NotAuthored] public bool NewStreakFlag { get; set; }

    /// <summary>A continue was granted in this level, and no move has been made since.</summary>
    public bool ContinueUsed => attempt is { ContinueUsed: true };

    /// <summary>The player's credits, less the price of continues not yet charged.</summary>
    public int SpendableCredits => Player.Currency.CoinTokens - creditsBeingCharged - (attempt?.CreditsOwed ?? 0);

    /// <summary>By what fraction levels pay more coins.</summary>
    public float LevelRewardsModifier => (float)(RemoteValue("level_reward_modifier")?.DoubleValue ?? 0);

    public bool RewardDoublerEnabled => IsSwitchedOn("match3_reward_doubler_enabled");

    /// <summary>Called every frame during a level. Waits for an active booster, which may still complete the goals.</summary>
    public void CheckGameComplete()
    {
        if (!IsPlayingLevel || BoosterService.BoosterIsActive || BoardController is not { Level.TurnCount: >= 1 } controller) return;
        bool isDecided = controller.GameState != Match3GameState.InProgress;
        if (!isDecided && !(controller.BoardState.AtRest && AllGoalsDisplayingComplete)) return;
        string reason = isDecided ? "Game state is no longer in progress" : "Goals are displaying as complete and board is at rest";
        EngineLog.Info($"Completing game because: {reason}");
        FSM_Match3.FSM.ChangeState("EndOfRound");
    }

    /// <summary>Saves a win and plays its bonus, then shows the result. The win counts even if the player leaves meanwhile.</summary>
    public async Task CompleteLevelAsync()
    {
        if (BoardController is not { } controller || BoardUI is not { } board || attempt is not { } thisTry)
        {
            throw new InvalidOperationException("Failed to complete match-3 level as "
                + $"board controller is null: {BoardController is null} or board ui is null: {BoardUI is null}");
        }
        var counter = board.CurrencyUI ?? throw new InvalidOperationException("No currency ui set on board ui");
        EngineLog.Info($"Completing match-3 level: {controller.Level.Name}");
        cancelEOR = new();
        RewardedCoins = 0;
        thisTry.IsCompleted = true;
        board.ToggleGameComplete();

        var end = thisTry.DescribeEnd(AllGoalsDisplayingComplete ? Match3GameState.GameWon : controller.GameState);
        bool isWon = end.CompleteState == Match3GameState.GameWon;
        if (isWon)
        {
            FireEORStartedEvents();
            if (ServerService.Ready) await PayWin(thisTry, controller, counter);
            (end.EORCoinsEarned, end.CrownsEarned, end.CrownsTotal) = (RewardedCoins, RewardedCrowns, NewCrowns);
            end.TotalCascadePoints = NewCasadePoints;
            await Task.WhenAll(
                Effects.WaitCharacterHiddenAsync(cancelEOR.Token),
                controller.RunEndOfRoundBonusSequence(BoosterService.BoosterTileLibrary, immediate: false, cancelEOR.Token));
            end.TurnsRemaining = controller.TurnsRemaining;
        }
        currentLoseStreak = isWon ? 0 : currentLoseStreak + 1;
        end.EasyModeEnabled = EasyModeEnabled;
        EventManager.Fire(this, end);
        if (thisTry.IsActive && IsEOR) FSM_Match3.FSM.ChangeState(isWon ? "Rewards" : "OutOfMoves");
        else Fee?.Dispose();
    }

    public void FireEORStartedEvents()
    {
        EventManager.Fire(this, new EORStartedEvent());
        if (StoryLevel is >= 1 and <= 3) EventManager.Fire(this, new PrimaryFTUESectionEvent(firstWins[StoryLevel - 1]));
    }

    /// <summary>Skips the rest of the bonus. It pays the same.</summary>
    public void SkipEOR() => cancelEOR.Cancel();

    /// <inheritdoc cref="LevelSaves.WaitForWin"/>
    public Task WaitMatch3ResultsSaved() => saves.WaitForWin();

    /// <inheritdoc cref="LevelSaves.Enqueue"/>
    public Task SaveAfterResults(Func<Task> save) => saves.Enqueue(save);

    /// <summary>Pays the last win's coins again, for watching a notice.</summary>
    /// <returns>Whether the player has watched it.</returns>
    public async Task<bool> DoubleLastMatch3Reward()
    {
        if (!RewardDoublerEnabled) throw new InvalidOperationException("Match-3 reward doubler not enabled");
        if (!await Service.Get<IVeyraAdsService>().ShowRewardAd(AdPlacement.Match3DoubleReward)) return false;
        await saves.DoubleReward();
        return true;
    }

    /// <summary>What the next continue costs and grants. The last entry of the list applies to all further ones.</summary>
    public Match3ContinueCost GetCurrentContinueCosts()
    {
        var costs = LevelSettings.ContinueCosts;
        return costs[Math.Min(attempt?.ContinuesUsed ?? 0, costs.Count - 1)];
    }

    /// <summary>Continues a lost level with extra moves. The price is charged with the first of them.</summary>
    public async Task ContinueLevel(bool free, bool applyBoosters)
    {
        if (!ServerService.Ready || BoardController is null || BoardUI is null || attempt is not { IsCompleted: true }) return;
        var offer = GetCurrentContinueCosts();
        if (!free && SpendableCredits < offer.ContinueCost)
            throw new InvalidOperationException("User does not have enough currency to continue");
        attempt.CreditsOwed = free ? null : offer.ContinueCost;
        (attempt.IsCompleted, attempt.ContinueUsed) = (false, true);
        BoardController.AddTurns(offer.ExtraMoves);
        BoardUI.ToggleGameRestarted();
        if (applyBoosters) BoosterService.ApplyContinueBoosters(offer.ContinueBoosters);
        EventManager.Fire(this, new LevelContinuedEvent { ContinueCost = offer.ContinueCost });
        await FSM_Match3.FSM.ChangeStateAsync("PlayLevel");
        EventManager.Fire(this, new LevelStartedEvent());
    }

    async Task OnMoveMade(LevelAttempt thisTry)
    {
        thisTry.TurnsTaken++;
        thisTry.ContinueUsed = false;
        if (thisTry.CreditsOwed is not { } price) return;
        thisTry.CreditsOwed = null;
        creditsBeingCharged += price;
        // Counted at once: the moves may run out again before a slow server answers, and the next offer has to show its own price.
        try { await saves.ChargeContinue(thisTry.ContinuesUsed++); }
        catch
        {
            thisTry.ContinuesUsed--;
            throw;
        }
        finally { creditsBeingCharged -= price; }
    }

    /// <summary>Completes synchronously: a copy of the board plays the bonus without waiting.</summary>
    static Task<int> WorkOutBonus(BoardController controller) =>
        controller.Clone().RunEndOfRoundBonusSequence(BoosterService.BoosterTileLibrary, immediate: true);

    async Task PayWin(LevelAttempt thisTry, BoardController controller, ICurrencyUI counter)
    {
        int bonus = await WorkOutBonus(controller);
        int fee = bonus + LevelSettings.CompleteLevelCoins;
        var (settings, core) = (VeyraServerSettings.Settings, Player.CoreData);

        RewardedCoins = fee + (int)MathF.Round(fee * LevelRewardsModifier) + controller.BoardState.ExtraCash;
        (RewardedStars, RewardedCrowns) = IsEndless ? (0, 1) : (1, 0);
        RewardedSeasonPassPoints = EventService.SeasonPassChestData.IsEventActive ? EventMultiplier : 0;
        RewardPiggyBankCoinTokens = settings.PiggyBankSettings.EarnedPerLevel;
        NewStreakFlag = true;
        NewCoins = Player.Currency.Coins + RewardedCoins;
        NewStars = Player.Currency.Stars + RewardedStars;
        NewCrowns = Endless.CompetitionScore + RewardedCrowns;
        NewSeasonPassPoints = core.SeasonPassPoints + RewardedSeasonPassPoints;
        NewCasadePoints = core.ProgressionEventGemPoints + RewardedCasadePoints;
        counter.SetMaxCurrency(RewardedCoins);

        ProgressionEventProgressUtil.AddLevelGoalProgress(1);
        core.ProgressionEventGemPoints = NewCasadePoints;
        Fee = new();
        if (AutoWin) core.ProgressToNextLevel();
        else saves.SaveWin(thisTry, controller);
    }
}
