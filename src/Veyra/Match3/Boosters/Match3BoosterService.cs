using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;
using Veyra.UI;

namespace Veyra.Match3;

/// <summary>Knows which booster the player has armed, and which are waiting to be put on the board.</summary>
public sealed class Match3BoosterService : BaseBehaviour, IServiceStandard
{
    [Authored] RewardImageSettings rewardImages = null!;
    [Authored] List<BoosterArchetype> boosterArchetypes = [];
    [Authored] BoosterTileLibrary? boosterTileLibraryReference;

    public RewardImageSettings RewardImages => rewardImages;

    /// <summary>The booster that the next tap on the board applies.</summary>
    public BoosterType? EnabledBooster { get; private set; }

    /// <summary>The bombs that boosters and the end-of-round bonus put on the board.</summary>
    public BoosterTileLibrary BoosterTileLibrary => boosterTileLibraryReference ?? throw new InvalidOperationException("Booster tile library has not been set on match 3 manager");

    public bool BoosterIsActive
    {
        get
        {
            foreach (var archetype in boosterArchetypes)
                if (archetype.BoosterActive) return true;
            return false;
        }
    }

    /// <summary>Boosters that came with a continue wait for the board to rest.</summary>
    public bool BoostersAreQueuedForApplication => false;

    public void InitEssentials()
    {
        foreach (var archetype in boosterArchetypes) archetype.Init();
        EventManager.Listen<LevelStartedEvent>(() =>
        {
            ClearEnabledBooster();
            foreach (var archetype in boosterArchetypes) archetype.OnLevelStart();
        }, this);
        EventManager.Listen<M3_Play_BoosterBoardTapEvent>(ClearEnabledBooster, this);
    }

    public void InitFinal() { }

    /// <summary>How many the player has; the largest number stands for no end.</summary>
    public int GetTotalOwnedBooster(BoosterType _type) => int.MaxValue;

    public Sprite GetBoosterIcon(BoosterType _type) => rewardImages.GetBoosterItemSprite(_type);

    public static BoosterType GetBoosterItemType(string _itemId) => _itemId switch
    {
        _ when _itemId.Contains("booster_homing") => BoosterType.Homing,
        _ when _itemId.Contains("booster_rockets") => BoosterType.Rocket,
        _ when _itemId.Contains("booster_bomb") => BoosterType.Bomb,
        _ when _itemId.Contains("booster_rainbowBlaster") => BoosterType.Rainbow,
        "booster_stapler" => BoosterType.Stapler,
        "booster_spiralbomb" => BoosterType.SpiralBomb,
        "booster_wildcard" => BoosterType.Wildcard,
        _ => throw new InvalidOperationException($"Invalid booster item id: {_itemId}"),
    };

    public void SetEnabledBooster(BoosterType? _type)
    {
        EnabledBooster = _type;
        EventManager.Fire(this, new M3_Play_BoosterToggledEvent { CurrentlyEnabledBooster = _type });
    }

    public void ClearEnabledBooster() => SetEnabledBooster(null);

    public BoosterArchetype? GetActiveBoosterArchetype() => EnabledBooster is { } type ? GetBoosterArchetype(type) : null;

    public BoosterArchetype GetBoosterArchetype(BoosterType _type) => boosterArchetypes.Find(archetype => archetype.BoosterType == _type)
        ?? throw new InvalidOperationException($"No booster archetype found for booster type: {_type}");

    public void ApplyMidLevelPendingBoosters() { }
}
