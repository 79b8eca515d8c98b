using Larkspur.Events;
using Veyra.Analytics;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

// Puts boosters on the board, and takes them out of the inventory. Each queue has one entry per bomb still waiting for a square.
partial class Match3BoosterService
{
    /// <summary>Bombs from winning streaks, from boosters taken along, and from continues.</summary>
    public enum BoosterQueueType { fashionBoost = 0, nonFashionBoost = 1, midLevel = 2 }

    readonly Queue<BoosterType>[] queues = [[], [], []];
    Dictionary<BoosterType, int> currentLevelBoostersUsedCount = [];

    /// <summary>Boosters used on the board that stay in the inventory until the server has answered.</summary>
    readonly Dictionary<BoosterType, int> boostersConsumedCount = [];

    /// <summary>The booster lent by the current lesson.</summary>
    BoosterType? currentBoosterFTUE;

    /// <summary>The boosters taken into this level, chosen or timed.</summary>
    public BoosterType[] AppliedBoosters { get; private set; } = [];

    /// <summary>Whether bombs from a continue wait for room. Those that never find any come in the next level.</summary>
    public bool BoostersAreQueuedForApplication => QueueOf(BoosterQueueType.midLevel).Count > 0;

    public Queue<BoosterType> QueueOf(BoosterQueueType type) => queues[(int)type];

    public int GetCurrentLevelBoostersUsedCount(BoosterType type) => currentLevelBoostersUsedCount.GetValueOrDefault(type);

    public void SetBoosterFTUEActive(BoosterType type) => currentBoosterFTUE = type;

    /// <summary>Queues the bombs of the winning streak, and grants its extra moves. Each step adds to the previous ones.</summary>
    public void FashionStreakBoosterQueueing()
    {
        bool applies = StreakBonusApplies && Match3TestLevel.Current is null;
        var steps = LevelSettings.StreakRewards.Take(applies ? Player.CoreData.Streak : 0).ToList();
        LevelFlow.BoardController?.AddTurns(steps.Sum(step => step.ExtraTurns));
        Refill(BoosterQueueType.fashionBoost, steps.SelectMany(step => step.Items).Select(GetBoosterItemType));
    }

    /// <summary>Takes the chosen boosters out of the inventory, and queues their bombs with those of the timed ones.</summary>
    public async Task PregameBoosterConsumptionAndQueueing()
    {
        BoosterType[] chosen = [.. loadedSingularBoosters], applied = [.. chosen.Union(GetAllActiveTimedBoosters())];
        ClearLoadedBoosters();
        if (applied.Any(IsMidGameBooster))
            throw new InvalidOperationException("Attempted to apply a mid-game booster on level start which is not supported");
        if (LevelFlow.BoardController is not { } controller) return;

        AppliedBoosters = applied;      // set before the server answers, as the start of the level is reported meanwhile
        bool areFree = Lessons.GetPreGameFTUELevelIndex(FTUESectionId.Match3_Boosters) == StoryLevel;
        var owned = chosen.Select(FindOwned).OfType<IInventoryItem>();
        List<ItemInventoryQuantity> used = [.. owned.Select(item => new ItemInventoryQuantity { Item = item, Count = 1 })];
        if (ServerService.Ready && !areFree && used.Count > 0) await AsyncCall.TrySaveProgress(() => Player.RevokeItemsAsync(used));
        if (LevelFlow.BoardController == controller) Refill(BoosterQueueType.nonFashionBoost, applied);
    }

    /// <summary>Takes bombs off a queue while the board has squares for them. Returns null without a level.</summary>
    /// <param name="forcefullyFindPositions">Whether gems that a goal needs may be replaced once no others are left.</param>
    public OrderedDictionary<Int2, BoosterType>? FindPositionsForQueuedBoosters(BoosterQueueType queueType, bool forcefullyFindPositions)
    {
        if (LevelFlow.BoardController is not { } controller) return null;
        OrderedDictionary<Int2, BoosterType> places = [];
        var queue = QueueOf(queueType);
        while (queue.TryPeek(out var next) && controller.AttemptToAddTileToReplacementList(next, places, false)) queue.Dequeue();
        while (forcefullyFindPositions && queue.TryPeek(out var next) && controller.AttemptToAddTileToReplacementList(next, places, true))
            queue.Dequeue();
        return places;
    }

    public void ApplyContinueBoosters(IEnumerable<Match3ContinueCost.ContinueBooster> continueBoosters)
    {
        if (LevelFlow.BoardController is null) return;
        Enqueue(BoosterQueueType.midLevel, continueBoosters.SelectMany(booster => Enumerable.Repeat(booster.Type, booster.Amount)));
        ApplyMidLevelPendingBoosters();
    }

    public void ApplyMidLevelPendingBoosters()
    {
        if (FindPositionsForQueuedBoosters(BoosterQueueType.midLevel, false) is { } places)
            LevelFlow.BoardController!.ReplaceTiles(places, BoosterTileLibrary, false);
    }

    /// <summary>Takes one booster out of the inventory. If that fails, fetches the inventory again.</summary>
    public async Task ConsumeBooster(BoosterType type)
    {
        if (!ServerService.Ready || Player.Inventory is null) return;
        ClearEnabledBooster();
        if (FindOwned(type) is not { Count: >= 1 } item)
        {
            EngineLog.Error($"Attempted to consume booster {type} but user does not have any of that booster.");
            return;
        }
        try { await Player.RevokeItem(item, 1); }
        catch (Exception error)
        {
            EngineLog.Exception(error);
            await Player.FetchInventory();
        }
    }

    void ForgetLastLevel() => (AppliedBoosters, currentLevelBoostersUsedCount) = ([], []);

    /// <summary>Errors here never stop the level.</summary>
    async Task OnBoosterApplied(BoosterType type)
    {
        if (!Lessons.FTUEActive || currentBoosterFTUE != type)
        {
            // Counted at once: this use may end the level before the server answers.
            currentLevelBoostersUsedCount[type] = GetCurrentLevelBoostersUsedCount(type) + 1;
            boostersConsumedCount[type] = boostersConsumedCount.GetValueOrDefault(type) + 1;
            try { await ConsumeBooster(type); }
            catch (Exception error)
            {
                AnalyticsManager.ReportException(error);
                EngineLog.Exception(error);
            }
            finally { boostersConsumedCount[type]--; }
        }
        EventManager.Fire(this, new M3_Play_BoosterConsumedEvent { BoosterType = type });
    }

    void Refill(BoosterQueueType queue, IEnumerable<BoosterType> boosters)
    {
        QueueOf(queue).Clear();
        Enqueue(queue, boosters.SelectMany(type => Enumerable.Repeat(type, GetBoosterSpawnCount(type))));
    }

    void Enqueue(BoosterQueueType queue, IEnumerable<BoosterType> bombs)
    {
        foreach (var bomb in bombs.OrderBy(_ => Chance.Value)) QueueOf(queue).Enqueue(bomb);
    }
}
