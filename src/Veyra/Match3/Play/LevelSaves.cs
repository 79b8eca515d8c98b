using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Progression;
using Veyra.Server;
using static Veyra.Core.AsyncCall;
using static Veyra.Match3.LevelServices;
using Arguments = System.Collections.Generic.Dictionary<string, object?>;

namespace Veyra.Match3;

/// <summary>
/// Saves a level's progress on the server. Play never waits for these calls, so they run in order: if the first move were saved
/// after the win, it would undo the win.
/// </summary>
sealed class LevelSaves
{
    /// <summary>Winning this level earns a present.</summary>
    const int PresentLevel = 10;
    const string Present = "level_10_rewards";

    Task lastCall = Task.CompletedTask;
    Task? saveMatch3Results;

    static IProgressionSystemService Progression => Service.Get<IProgressionSystemService>();

    /// <summary>Runs a save once all earlier ones have succeeded or failed.</summary>
    public Task Enqueue(Func<Task> call)
    {
        return lastCall = After(lastCall);

        async Task After(Task earlier)
        {
            await Wait.Until(() => earlier.IsCompleted);
            await call();
        }
    }

    public void SaveFirstMove() =>
        Enqueue(() => TrySaveProgress(() => Player.SaveCoreDataAsync("Match-3 First Move Made"), LoadingScreenType.None)).Forget();

    /// <param name="continueCount">How many continues were paid for before, which decides the price.</param>
    public Task ChargeContinue(int continueCount) =>
        Enqueue(() => Call("Standard-ContinueLevel", new() { ["continueCount"] = continueCount }));

    public Task DoubleReward() =>
        Enqueue(() => TrySaveProgress(() => Player.RunInventoryCoreDataUpdateServerScript("Entity-DoubleMatch3Reward")));

    /// <summary>Collects its data at once, as the level may be gone before the call runs.</summary>
    public void SaveWin(LevelAttempt attempt, BoardController controller)
    {
        var (core, lives) = (Player.CoreData, Player.CoreData.Lives);
        Arguments arguments = new()
        {
            ["CoinsEarned"] = LevelFlow.RewardedCoins,
            ["AddProgressionEventPoints"] = EventService.ProgressionEventChestData.IsEventActive,
            ["AddSeasonPassEventPoints"] = EventService.SeasonPassChestData.IsEventActive,
            ["CascadeEventGivenPoints"] = LevelFlow.RewardedCasadePoints,
            ["LevelDifficulty"] = (int)controller.Level.Difficulty,
            ["AddLife"] = attempt.LifeConsumed && (lives.CurrentLives == attempt.LivesLeft || lives.Recharging),
            ["LivesData"] = lives,
            ["Streak"] = LevelFlow.PreviousStreak,
        };
        int playerHash = ServerService.GetStableServerHash(Player.UserData.UserMasterId);
        if (IsEndless)
        {
            arguments["AttemptsRemaining"] = controller.TurnsRemaining;
            arguments["EndlessLevel"] = core.EndlessMatch3Level ^ playerHash;
        }
        else
        {
            arguments["Level"] = core.Match3Level ^ playerHash;
            arguments["Rewards"] = Progression.ProgressionSystem.FetchMatch3LevelRewards(core.Match3Level, false);
            arguments["CatalogVersion"] = ServerService.Server.CatalogVersion;
        }
        string function = IsEndless ? "Entity-CompleteEndlessLevel" : "Entity-CompleteMatch3Level";
        bool bringsPresent = core.Match3Level == PresentLevel;
        saveMatch3Results = Enqueue(async () =>
        {
            await AddCascadePrizes(arguments);
            if (bringsPresent) await ClaimPresent();
            await Call(function, arguments);
        });
    }

    /// <summary>Completes once the last win is saved. Throws if saving has failed for good, but not again in later calls.</summary>
    public async Task WaitForWin()
    {
        if (saveMatch3Results is not { } save) return;
        try { await save; }
        finally
        {
            if (saveMatch3Results == save) saveMatch3Results = null;
        }
    }

    /// <summary>Claims the prizes earned with the level's gems in the same call as the level.</summary>
    static async Task AddCascadePrizes(Arguments arguments)
    {
        if (EventService.CascadeEventChestData is not { UnclaimedRewardCount: > 0 } chest) return;
        Arguments claim = [];
        await chest.ClaimRewards("CascadeEvent", false, claim);
        arguments["CascadeClaimArgs"] = claim;
    }

    /// <summary>The contents of a level's present, if it has one.</summary>
    public static IEnumerable<Reward> PresentOf(int level) => level != PresentLevel ? []
        : ServerService.GetCatalogItemForce(Present).BundleItems
            .Select(item => new Reward { Type = RewardType.Item, Id = item.Id, Amount = item.Quantity });

    static Task ClaimPresent() => Progression.ClaimRewardsGeneric(
        "Level 10 Reward", false, [new Reward { Type = RewardType.Item, Id = Present, Amount = 1 }], claimKey: null);

    static Task Call(string function, Arguments arguments) =>
        TrySaveProgress(() => Player.RunGenericUpdateServerScript(function, arguments), LoadingScreenType.None);
}
