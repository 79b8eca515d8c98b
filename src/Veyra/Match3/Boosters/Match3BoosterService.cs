using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.UI;
using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

/// <summary>
/// The player's boosters. Four kinds are chosen before a level and put on the board as bombs; three are armed during it and used on
/// a square. How many the player has is read from the inventory.
/// </summary>
public sealed partial class Match3BoosterService : BaseBehaviour, IServiceAsync
{
    public const string HomingBoosterId = "booster_homing", RocketBoosterId = "booster_rockets", BombBoosterId = "booster_bomb";
    public const string RainbowBoosterId = "booster_rainbowBlaster";
    public const string StaplerItemId = "booster_stapler", SpiralBombItemId = "booster_spiralbomb", WildcardItemId = "booster_wildcard";

    static readonly BoosterType[] preLevelTypes = [BoosterType.Homing, BoosterType.Rocket, BoosterType.Bomb, BoosterType.Rainbow];

    [Authored] RewardImageSettings rewardImages = null!;
    [Authored] AssetReference<BoosterTileLibrary> boosterTileLibraryReference = new();
    [Authored] List<AssetReference<BoosterArchetype>> boosterArchetypeReferences = [];

    /// <summary>Boosters chosen for the next level.</summary>
    readonly List<BoosterType> loadedSingularBoosters = [];

    BoosterArchetype[] boosterArchetypes = [];
    BoosterTileLibrary? boosterTileLibrary;

    public string EssentialsLoadingMessage => "Loading Match-3 Items";

    public string FinalLoadingMessage => "";

    public static IReadOnlyList<BoosterType> PreLevelTypes => preLevelTypes;

    public RewardImageSettings RewardImages => rewardImages;

    /// <summary>The bombs that boosters and the end-of-round bonus put on the board.</summary>
    public BoosterTileLibrary BoosterTileLibrary =>
        boosterTileLibrary ?? throw new InvalidOperationException("Match3BoosterService has not been initialised");

    /// <summary>The booster that the next tap on the board applies.</summary>
    public BoosterType? EnabledBooster { get; private set; }

    /// <summary>Whether one is at work on the board.</summary>
    public bool BoosterIsActive => Array.Exists(boosterArchetypes, static archetype => archetype.BoosterActive);

    public bool WinStreakBonusEnabled => IsSwitchedOn("win_streak_bonus_enabled");

    /// <summary>Whether a winning streak gives a bonus in the next level. Lessons need the board as it was designed.</summary>
    public bool StreakBonusApplies =>
        WinStreakBonusEnabled && StoryLevel >= LevelSettings.EnableStreakBonusLevel && !Lessons.LevelHasFTUE(StoryLevel);

    /// <summary>Whether the level has a lesson still to come. No booster can be taken into it.</summary>
    public bool LevelLessonPending =>
        Lessons.LevelHasFTUE(Levels.CurrentLevelIndex) && !Lessons.HasCompletedLevelFTUE(Levels.CurrentLevelIndex);

    public int TotalOwnedBoosters => Inventory.Where(item => IsBoosterItem(item.ItemId)).Sum(item => item.Count);

    public bool HasLoadedSingleBoosters => loadedSingularBoosters.Count > 0;

    public bool HasLoadedTimedBoosters => GetAllActiveTimedBoosters().Any();

    static IEnumerable<IInventoryItem> Inventory => (ServerService.UserLoggedIn ? Player.Inventory?.Items : null) ?? [];

    public async Task InitEssentials()
    {
        if (!boosterTileLibraryReference.IsKeyValid)
            throw new InvalidOperationException("Booster tile library has not been set on match 3 manager");
        boosterArchetypes = await Task.WhenAll(boosterArchetypeReferences.Select(key => VeyraAssets.LoadAssetAsync<BoosterArchetype>(key)));
        foreach (var archetype in boosterArchetypes) archetype.Init();
        boosterTileLibrary = await VeyraAssets.LoadAssetAsync<BoosterTileLibrary>(boosterTileLibraryReference);

        EventManager.Listen<LevelBoardCreatedEvent>(ForgetLastLevel, this);
        EventManager.Listen<LevelStartedEvent>(() =>
        {
            ClearEnabledBooster();
            foreach (var archetype in boosterArchetypes) archetype.OnLevelStart();
        }, this);
        EventManager.Listen<M3_Play_BoosterBoardTapEvent>(ClearEnabledBooster, this);
        EventManager.Listen<M3_Play_BoosterAppliedEvent>((_, applied) => OnBoosterApplied(applied.BoosterType).Forget(), this);
        EventManager.Listen<CompletedFTUEEvent>(() => currentBoosterFTUE = null, this);
    }

    public Task InitFinal() => Task.CompletedTask;

    /// <summary>A timed booster has the type of the booster whose id is part of its own.</summary>
    public static BoosterType GetBoosterItemType(string itemId)
    {
        foreach (var type in preLevelTypes)
            if (itemId.Contains(IdOf(type), StringComparison.Ordinal)) return type;
        return itemId switch
        {
            StaplerItemId => BoosterType.Stapler,
            SpiralBombItemId => BoosterType.SpiralBomb,
            WildcardItemId => BoosterType.Wildcard,
            _ => throw new InvalidOperationException($"Invalid booster item id: {itemId}"),
        };
    }

    /// <summary>What <see cref="TotalOwnedBoosters"/> counts: not the spiral bomb or the paint.</summary>
    public bool IsBoosterItem(string itemId) =>
        itemId is HomingBoosterId or RocketBoosterId or BombBoosterId or RainbowBoosterId or StaplerItemId;

    public bool IsMidGameBooster(BoosterType type) => type is BoosterType.Stapler or BoosterType.SpiralBomb or BoosterType.Wildcard;

    public int GetTotalOwnedBooster(BoosterType type) =>
        Math.Max(0, (FindOwned(type)?.Count ?? 0) - boostersConsumedCount.GetValueOrDefault(type));

    public ICatalogItem GetSingularBoosterItem(BoosterType type) => ServerService.GetCatalogItemForce(IdOf(type));

    public string GetSingularBoosterItemID(BoosterType type) => GetSingularBoosterItem(type).ItemId;

    /// <summary>The pack of three in which a booster is sold during a level.</summary>
    public ICatalogItem GetBoosterBundleItem(BoosterType type)
    {
        string? id = type switch
        {
            BoosterType.Stapler => LevelSettings.ThreeHeelsBundleId,
            BoosterType.SpiralBomb => LevelSettings.ThreeSpiralBombsBundleId,
            BoosterType.Wildcard => LevelSettings.ThreeWildcardsBundleId,
            _ => null,
        };
        if (string.IsNullOrEmpty(id)) throw new InvalidOperationException($"No bundle id found for booster type: {type}");
        return ServerService.GetCatalogItem(id) ?? throw new InvalidOperationException($"Invalid booster bundle item type: {id}");
    }

    /// <summary>How many bombs one booster puts on the board.</summary>
    public int GetBoosterSpawnCount(BoosterType type)
    {
        var (settings, isOnTrial) = (LevelSettings, IsSwitchedOn("booster_efficacy_reduction_variant"));
        return type switch
        {
            BoosterType.Homing => isOnTrial ? settings.ABTestHomingBoosterSpawnCount : settings.HomingBoosterSpawnCount,
            BoosterType.Rocket => isOnTrial ? settings.ABTestRocketBoosterSpawnCount : settings.RocketBoosterSpawnCount,
            BoosterType.Bomb => isOnTrial ? settings.ABTestBombBoosterSpawnCount : settings.BombBoosterSpawnCount,
            BoosterType.Rainbow => isOnTrial ? settings.ABTestRainbowBoosterSpawnCount : settings.RainbowBombBoosterSpawnCount,
            _ => throw new InvalidOperationException($"Invalid booster item type: {type}"),
        };
    }

    public Sprite GetBoosterIcon(BoosterType type) =>
        Enum.IsDefined(type) ? rewardImages.GetBoosterItemSprite(type)
            : throw new InvalidOperationException($"No booster icon defined for type: {type}");

    /// <summary>Empty for boosters without a timed version.</summary>
    public string GetTimedBoosterItemClass(BoosterType type) => IsMidGameBooster(type) ? "" : $"timed_{IdOf(type)}";

    /// <summary>The time left on the first such item in the inventory; negative if it has run out.</summary>
    public TimeSpan GetTimedBoosterItemTimeLeft(BoosterType type)
    {
        string itemClass = GetTimedBoosterItemClass(type);
        if (itemClass.Length == 0) return TimeSpan.Zero;
        var timed = Inventory.FirstOrDefault(item => item.Expires is not null && item.ItemClass == itemClass
            && ServerService.GetCatalogItem(item.ItemId) is not null);
        return timed is null ? TimeSpan.Zero : timed.Expires!.Value - ServerService.Server.ServerTimeUTCNowNoDebug;
    }

    public bool HasTimedBoosterApplied(BoosterType type) => GetTimedBoosterItemTimeLeft(type) > TimeSpan.Zero;

    public IEnumerable<BoosterType> GetAllActiveTimedBoosters() => LevelLessonPending ? [] : preLevelTypes.Where(HasTimedBoosterApplied);

    public void ToggleLoadedBooster(BoosterType type)
    {
        if (!loadedSingularBoosters.Remove(type)) loadedSingularBoosters.Add(type);
    }

    public bool SingleBoosterIsLoaded(BoosterType type) => loadedSingularBoosters.Contains(type);

    public void ClearLoadedBoosters() => loadedSingularBoosters.Clear();

    public void SetEnabledBooster(BoosterType? type)
    {
        EnabledBooster = type;
        EventManager.Fire(this, new M3_Play_BoosterToggledEvent { CurrentlyEnabledBooster = type });
    }

    public void ClearEnabledBooster() => SetEnabledBooster(null);

    public BoosterArchetype? GetActiveBoosterArchetype() => EnabledBooster is { } type ? GetBoosterArchetype(type) : null;

    public BoosterArchetype GetBoosterArchetype(BoosterType type) =>
        Array.Find(boosterArchetypes, archetype => archetype.BoosterType == type)
        ?? throw new InvalidOperationException($"No booster archetype found for booster type: {type}");

    public T GetBoosterArchetype<T>() where T : BoosterArchetype => boosterArchetypes.OfType<T>().FirstOrDefault()
        ?? throw new InvalidOperationException($"Could not find booster archetype with type: {typeof(T).FullName}");

    static IInventoryItem? FindOwned(BoosterType type) => Inventory.FirstOrDefault(item => item.ItemId == IdOf(type));

    static string IdOf(BoosterType type) => type switch
    {
        BoosterType.Homing => HomingBoosterId,
        BoosterType.Rocket => RocketBoosterId,
        BoosterType.Bomb => BombBoosterId,
        BoosterType.Rainbow => RainbowBoosterId,
        BoosterType.Stapler => StaplerItemId,
        BoosterType.SpiralBomb => SpiralBombItemId,
        BoosterType.Wildcard => WildcardItemId,
        _ => throw new InvalidOperationException($"Invalid booster item type: {type}"),
    };
}
