using System.Globalization;
using System.Numerics;
using Larkspur.Localisation;
using Larkspur.Tweening;
using Veyra.LiveEvents;
using Veyra.Match3;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>While the event that counts gems is running: counts this level's gems, and shows on the board where they were won.</summary>
public sealed class CascadeGemCounter : Component
{
    internal static readonly LocID AmountText = "#1795585496";

    [Authored] Image cascadeTotalCollectedGemImage = null!;
    [Authored] UILocLabelBase cascadeGemsTotalCollectedLabel = null!;

    /// <summary>On a badge, for hard levels.</summary>
    [Authored] Label multiplier = null!;

    /// <summary>The template for each label on the board.</summary>
    [Authored] UIMatch3CascadeMatch cascadeMatchedContainerTemplate = null!;

    readonly List<UIMatch3CascadeMatch> cascadeMatchedContainers = [];

    /// <summary>Sets it up for a level, or hides it if the event isn't running.</summary>
    public void Show()
    {
        foreach (var match in cascadeMatchedContainers) match.Object.SetActive(false);
        Object.SetActive(CascadeTier.Current is not null);
        if (CascadeTier.Current is not { } tier) return;
        cascadeTotalCollectedGemImage.Sprite = tier.Gem;
        multiplier.Text = $"×{EventMultiplier}";
        multiplier.Transform.Parent!.Object.SetActive(EventMultiplier > 1 && !IsEndless);
        RefreshCascadeGemsCollectedLabel();
    }

    protected override void OnEnable() => BoardState.OnGemGroupDamaged += OnMatchCascadeGemGain;

    protected override void OnDisable() => BoardState.OnGemGroupDamaged -= OnMatchCascadeGemGain;

    // Gems cleared by the bonus don't count, as the win is already saved by then.
    void OnMatchCascadeGemGain(IReadOnlyList<Tile> tiles)
    {
        if (LevelFlow is not { IsPlayingLevel: true, BoardUI: { } board }) return;
        var gems = tiles.Where(tile => tile.State is TileState.Matched or TileState.Destroyed)
            .Where(ProgressionEventProgressUtil.IsTileNeededForCurrentGemRequiredProgress).ToList();
        if (gems.Count == 0) return;
        foreach (var gem in gems) ProgressionEventProgressUtil.AttemptAddTileDestroyedGoalProgress(gem);
        GetUnusedCascadeMatchUI().Animate(cascadeTotalCollectedGemImage.Sprite, gems.Count, board.BoardToWorldPosition(gems[0].Position));
        RefreshCascadeGemsCollectedLabel();
    }

    void RefreshCascadeGemsCollectedLabel() =>
        cascadeGemsTotalCollectedLabel.Set(AmountText, [LevelFlow.RewardedCasadePoints.ToString(CultureInfo.InvariantCulture)]);

    UIMatch3CascadeMatch GetUnusedCascadeMatchUI()
    {
        if (cascadeMatchedContainers.Find(static match => !match.IsStillAnimating) is { } unused) return unused;
        cascadeMatchedContainers.Add(cascadeMatchedContainerTemplate.Instantiate(cascadeMatchedContainerTemplate.Transform.Parent!.Object));
        return cascadeMatchedContainers[^1];
    }
}

/// <summary>Rises from a match, and shows how many gems it brought for the event.</summary>
public sealed class UIMatch3CascadeMatch : Component
{
    [Authored] Image cascadeMatchedGemImage = null!;
    [Authored] UILocLabelBase cascadeMatchedAmountLabel = null!;

    /// <summary>Plays whenever it is enabled.</summary>
    [Authored] TweenAnimator tweenAnimator = null!;

    public bool IsStillAnimating => tweenAnimator.IsAnimating;

    public void Animate(Sprite? gemSprite, int gemsCollected, Vector3 position)
    {
        Object.SetActive(false);
        Transform.Position = position with { Z = Transform.Position.Z };
        Object.SetActive(true);
        cascadeMatchedGemImage.Sprite = gemSprite;
        cascadeMatchedAmountLabel.Set(CascadeGemCounter.AmountText, [gemsCollected.ToString(CultureInfo.InvariantCulture)]);
    }
}
