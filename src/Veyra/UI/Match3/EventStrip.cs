using Larkspur.GameFramework;
using Veyra.LiveEvents;
using Veyra.Match3;
using Veyra.Server;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>One tier of the event that counts gems, from one prize to the next.</summary>
public readonly record struct CascadeTier(CascadeChestData Chest, int Number)
{
    /// <summary>The player's current tier; null if no such event is running.</summary>
    public static CascadeTier? Current =>
        EventService.CascadeEventChestData is { IsEventActive: true, CurrentEventTier: not null } chest
            ? new(chest, chest.CurrentEventTierNumber) : null;

    public static IGemImageSettings GemImages => Service.Get<UIIconService>().GemImageSettings;

    /// <summary>The total at which it begins.</summary>
    public int Start => Number > 0 ? Chest.ProgressionEventTiers[Number - 1].RequiredLevelGemPoints : 0;

    public int End => Chest.ProgressionEventTiers[Number].RequiredLevelGemPoints;

    public bool IsLast => Number == Chest.ProgressionEventTiers.Count - 1;

    public CascadeTier Next => this with { Number = Number + 1 };

    public TileColour Colour => Chest.GetCascadeEventTileType(Number);

    public Sprite? Gem => GemImages.GetGemSprite(Colour);

    public string BundleId => Chest.ProgressionEventTiers[Number].BundleId;

    /// <summary>How much of a total falls within this tier.</summary>
    public int ShareOf(int gems) => Math.Clamp(gems, Start, Math.Max(Start, End)) - Start;

    /// <summary>The tier of the same event that a total falls in, or else the last.</summary>
    public CascadeTier At(int gems)
    {
        var tier = this with { Number = 0 };
        while (!tier.IsLast && tier.End <= gems) tier = tier.Next;
        return tier;
    }
}

/// <summary>Progress in a live event: a bar up to the next prize.</summary>
public sealed class EventStrip : Component
{
    [Authored] ProgressBar bar = null!;
    [Authored] Image? gem, nextReward;

    /// <summary>Says that a prize can be claimed.</summary>
    [Authored] SceneObject? claimMark;

    public ProgressBar Bar => bar;

    public Image? NextReward => nextReward;

    /// <summary>Shows the event that counts wins, or hides if it isn't running.</summary>
    public void ShowProgressionEvent()
    {
        var chest = EventService.ProgressionEventChestData;
        Object.SetActive(chest.IsEventActive);
        if (!chest.IsEventActive) return;
        var tier = chest.EventSettings?.ProgressionEventTiers?.ElementAtOrDefault(chest.NextRewardID);
        int required = tier?.RequiredLevelPoints ?? 0;
        bar.Show(Math.Min(Player.CoreData.ProgressionEventLevelPoints, required), required);
        ShowPrize(tier?.BundleId);
        claimMark.OrNull()?.SetActive(chest.UnclaimedRewardCount != 0);
    }

    /// <param name="current">Null hides the strip.</param>
    /// <param name="gems">The player's total.</param>
    public void ShowCascade(CascadeTier? current, int gems)
    {
        Object.SetActive(current is not null);
        if (current is not { } tier) return;
        bar.Show(tier.ShareOf(gems), tier.End - tier.Start);
        if (gem != null) gem.Sprite = tier.Gem;
        ShowPrize(tier.BundleId);
    }

    void ShowPrize(string? bundleId)
    {
        if (nextReward == null) return;
        nextReward.Sprite = RewardImageSettings.Current.GetFirstRewardSprite(ServerService.GetCatalogItem(bundleId));
        nextReward.Enabled = nextReward.Sprite is not null;
    }
}
