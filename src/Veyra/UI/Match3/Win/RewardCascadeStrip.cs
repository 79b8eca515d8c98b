using System.Numerics;
using Larkspur.Events;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Server;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>
/// On the till roll: the gems that the level brought for the event. The bar fills tier by tier, and each prize it reaches hops up
/// next to the fee.
/// </summary>
public sealed class RewardCascadeStrip : Component
{
    const float StampDelay = 0.3f, StampSeconds = 0.14f, TierSeconds = 0.8f, HopSeconds = 0.45f;

    [Authored] EventStrip strip = null!;
    [Authored] UILocLabelBase newGemsAcquiredLabel = null!;

    /// <summary>On a stamp.</summary>
    [Authored] Label gemsMultiplierLabel = null!;

    /// <summary>A prize next to the fee. The template for all of them.</summary>
    [Authored] UI_BoosterRewardDisplayWithFlyout centreScreenRewardTemplate = null!;

    /// <summary>The parent of flying prizes, and the target for those without a purse.</summary>
    [Authored] Transform flyoutParent = null!, itemTarget = null!;

    readonly List<(UI_BoosterRewardDisplayWithFlyout Icon, BundledItem Prize)> cascadeCentreScreenRewards = [];
    CancellationTokenSource cascadeCancelSource = new();

    /// <summary>The tier whose prize comes next; null once there is nothing more to show.</summary>
    CascadeTier? tier;

    int gemsAfter, gained, multiplier;

    Transform Stamp => gemsMultiplierLabel.Transform.Parent!;

    /// <summary>Shows the progress from before the level.</summary>
    public void Prepare()
    {
        cascadeCancelSource.Cancel();
        cascadeCancelSource = new();
        foreach (var (icon, _) in cascadeCentreScreenRewards) Destroy(icon.Object);
        cascadeCentreScreenRewards.Clear();
        (gemsAfter, gained, multiplier) = (LevelFlow.NewCasadePoints, LevelFlow.RewardedCasadePoints, Math.Max(1, EventMultiplier));
        int before = Math.Max(0, gemsAfter - gained);
        tier = CascadeTier.Current?.At(before);
        strip.ShowCascade(tier, before);
        gemsMultiplierLabel.Text = $"×{multiplier}";
        Stamp.Object.SetActive(false);
        ShowGain(gained / multiplier);
        if (gained == 0) tier = null;
    }

    public async Task Play()
    {
        if (tier is null) return;
        var cancel = cascadeCancelSource.Token;
        if (multiplier > 1) await StampMultiplier(cancel);
        while (tier is { } current)
        {
            await strip.Bar.GrowTo(current.ShareOf(gemsAfter), TierSeconds).Wait(cancel);
            if (gemsAfter < current.End) return;
            await Task.WhenAll(PassTier(current).Select(prize => Hop(prize, cancel)));
        }
    }

    /// <summary>Skips to the end, with all prizes in place.</summary>
    public void Finish()
    {
        cascadeCancelSource.Cancel();
        ShowGain(gained);
        while (tier is { } current && gemsAfter >= current.End) PassTier(current);
        if (tier is not null) strip.ShowCascade(tier, gemsAfter);
    }

    /// <summary>Flies currencies to their purses, and boosters to their target.</summary>
    public Task FlyPrizes(MoneyOnItsWay money, CancellationToken cancel) => Task.WhenAll(cascadeCentreScreenRewards.Select(shown =>
    {
        var (icon, prize) = shown;
        bool hasPurse = prize.Id is Currency.CoinsCode or Currency.CoinTokensCode;
        icon.SetFlyoutParent(flyoutParent);
        icon.SetFlyoutEndTarget(hasPurse ? PNL_Currency.Instance.GetCurrencyContainer(prize.Id).Transform : itemTarget);
        if (hasPurse) icon.SetOnParticalDestroyedDelegate((_, _) => money.Land(prize.Id, prize.Quantity));
        return icon.FlyoutIsSetUp ? icon.RewardFlyoutTask(cancel) : Task.CompletedTask;
    }));

    protected override void OnDisable() => cascadeCancelSource.Cancel();

    async Task StampMultiplier(CancellationToken cancel)
    {
        await Wait.Seconds(StampDelay, cancel);
        Stamp.Object.SetActive(true);
        Stamp.LocalScale = new(1.8f);
        await Stamp.TweenScale(1, StampSeconds).WithEase(Ease.InQuad);
        EventManager.Fire("Level_Stamp", this);
        ShowGain(gained);
        await Wait.Seconds(StampDelay, cancel);
    }

    /// <summary>Puts a tier's prizes next to the fee, and moves the strip on to the next tier.</summary>
    List<UI_BoosterRewardDisplayWithFlyout> PassTier(CascadeTier passed)
    {
        tier = passed.IsLast ? null : passed.Next;
        strip.ShowCascade(tier ?? passed, passed.End);
        var bundle = ServerService.GetCatalogItem(passed.BundleId)
            ?? throw new InvalidOperationException($"Cannot find catalog item for bundle {passed.BundleId}");
        var shown = bundle.BundleItems.Where(item => RewardImageSettings.Current.GetItemSprite(item.Id) is not null);
        return [.. shown.Concat(bundle.BundleCurrencies).Select(SetUpRewardIcon)];
    }

    UI_BoosterRewardDisplayWithFlyout SetUpRewardIcon(BundledItem prize)
    {
        var icon = centreScreenRewardTemplate.Instantiate(centreScreenRewardTemplate.Transform.Parent!.Object);
        icon.Object.SetActive(true);
        icon.Show(prize.Id, prize.Quantity);
        cascadeCentreScreenRewards.Add((icon, prize));
        return icon;
    }

    /// <summary>The layout moves the prize to its place at once; its visible part hops there from the end of the bar.</summary>
    async Task Hop(Component prize, CancellationToken cancel)
    {
        Layouts.Rebuild((RectTransform)prize.Transform.Parent!);
        var body = prize.Transform.GetChild(0);
        body.Position = strip.NextReward!.Transform.Position;
        EventManager.Fire("ChapterRewardCardReveal", this);
        await body.TweenLocalPosition(Vector3.Zero, HopSeconds).WithEase(Ease.OutBack);
        cancel.ThrowIfCancellationRequested();
    }

    void ShowGain(int gems) => newGemsAcquiredLabel.Set(CascadeGemCounter.AmountText, [$"+{gems}"]);
}
