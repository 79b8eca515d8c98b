using Larkspur.Localisation;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>A small view of one reward: its picture with the amount, or with how long it lasts.</summary>
public class UI_BoosterRewardDisplay : SceneBehaviour_Validated
{
    [Authored] UILocLabelBase? rewardLabel;

    /// <summary>Marks a booster that is unlimited for a while.</summary>
    [Authored] SceneObject? unlimitedImage;

    [Authored] protected Image? rewardImage;

    public Sprite? Sprite => rewardImage.OrNull()?.Sprite;

    static RewardImageSettings Images => RewardImageSettings.Current;

    /// <summary>Shows whatever an id stands for: a currency, an item or a bundle.</summary>
    public void Show(string id, int amount = 1)
    {
        if (id is Currency.CoinsCode or Currency.CoinTokensCode) RefreshCashUI(id, amount);
        else if (RewardLook.OfItem(id, amount) is { } item) Show(item, true);
        else RefreshUIUsingBundle(ServerService.GetCatalogItem(id), duplicateMultiplier: amount);
    }

    /// <summary>Shows the first item of a bundle that has a picture, or else its first currency.</summary>
    /// <param name="duplicateMultiplier">How many of the bundle there are.</param>
    public virtual void RefreshUIUsingBundle(
        ICatalogItem? bundle, bool doSetRewardSprite = true, bool useMultipleCashSprites = false, int duplicateMultiplier = 1)
    {
        if (bundle is null || bundle.BundleItems.Count + bundle.BundleCurrencies.Count == 0) return;
        foreach (var entry in bundle.BundleItems)
        {
            if (Images.GetItemSprite(entry.Id) is null) continue;
            if (RewardLook.OfItem(entry.Id, entry.Quantity * duplicateMultiplier) is { } item) Show(item, doSetRewardSprite);
            return;
        }
        int amount = bundle.BundleCurrencies.Count > 0 ? duplicateMultiplier * bundle.BundleCurrencies[0].Quantity : 0;
        Show(new(Images.GetBundleCashSprite(bundle, 0, useMultipleCashSprites), amount), doSetRewardSprite);
    }

    /// <param name="duplicateMultiplier">How many of it there are.</param>
    public virtual void RefreshItemUIUsingNonBundle(
        ICatalogItem? reward, bool doSetRewardSprite = true, bool useMultipleCashSprites = false, int duplicateMultiplier = 1)
    {
        if (reward is null) throw new InvalidOperationException("Reward is null");
        if (reward.BundleItems.Count + reward.BundleCurrencies.Count >= 2)
            throw new InvalidOperationException("Expecting single reward. Please check you're using the right function.");
        var look = RewardLook.OfItem(reward.ItemId, duplicateMultiplier)
            ?? new(Images.GetBundleCashSprite(reward, 0, useMultipleCashSprites), duplicateMultiplier);
        Show(look, doSetRewardSprite);
    }

    public virtual void RefreshCashUI(string? cashId, int amount, bool doSetRewardSprite = true, bool useMultipleCashSprites = false)
    {
        if (cashId is null) throw new InvalidOperationException("ID is null");
        Show(new(Images.GetBundleCashSprite(cashId, useMultipleCashSprites), amount), doSetRewardSprite);
    }

    public void ManuallySetSprite(Sprite? sprite)
    {
        if (rewardImage == null) throw new InvalidOperationException("reward image hasnt been set");
        rewardImage.Sprite = sprite;
        rewardImage.Enabled = sprite is not null;
    }

    public void ManuallySetText(string text) => rewardLabel.OrNull()?.SetTextDirectly(text);

    public void ManuallySetText(LocID locId, LocSubstring[]? substrings) => rewardLabel.OrNull()?.Set(locId, substrings);

    public void ManuallySetUnlimitedStickerActive(bool active) => unlimitedImage.OrNull()?.SetActive(active);

    public void Show(RewardLook look, bool doSetRewardSprite = true)
    {
        ManuallySetUnlimitedStickerActive(look is { IsTimed: true, IsHearts: false });
        if (look.Sprite is null) ManuallySetText("");
        else rewardLabel.OrNull()?.Set(look.Text);
        if (doSetRewardSprite) ManuallySetSprite(look.Sprite);
    }
}

/// <summary>A reward whose picture can fly to where it belongs.</summary>
public sealed class UI_BoosterRewardDisplayWithFlyout : UI_BoosterRewardDisplay
{
    [Authored] FlyoutParticles flyout = new() { MaxParticles = 1 };

    Transform? start;

    public bool FlyoutIsSetUp => Sprite is not null && flyout.EndTarget is not null;

    /// <param name="transform">Null starts at the picture itself.</param>
    public void SetFlyoutStartTransform(Transform? transform) => start = transform;

    public void SetFlyoutEndTarget(Transform transform) => flyout.EndTarget = transform;

    public void SetFlyoutParent(Transform transform) => flyout.Parent = transform;

    public void SetOnParticalDestroyedDelegate(FlyoutParticles.OnParticlesDestroyedDelegate? callback) =>
        flyout.OnParticlesDestroyed = callback;

    /// <summary>Completes when the picture has arrived.</summary>
    public Task RewardFlyoutTask(CancellationToken cancel = default)
    {
        flyout.SetSprite(Sprite);
        flyout.Parent ??= Transform;
        flyout.StartTarget = start ?? rewardImage!.Transform;
        return flyout.SpawnFlyoutParticles(1, cancellationToken: cancel);
    }
}
