using Larkspur.Localisation;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>One reward, small: its picture with the amount, or with the time for which it lasts.</summary>
public class UI_BoosterRewardDisplay : SceneBehaviour_Validated
{
    [Authored] UILocLabelBase? rewardLabel;

    /// <summary>Marks a booster that can be used without end for a while.</summary>
    [Authored] SceneObject? unlimitedImage;

    [Authored] protected Image? rewardImage;

    public Sprite? Sprite => rewardImage.OrNull()?.Sprite;

    static RewardImageSettings Images => RewardImageSettings.Current;

    /// <summary>Shows whatever an id stands for: a currency, an item or a bundle.</summary>
    public void Show(string _id, int _amount = 1)
    {
        if (_id is Currency.CoinsCode or Currency.CoinTokensCode) RefreshCashUI(_id, _amount);
        else if (RewardLook.OfItem(_id, _amount) is { } item) Show(item, true);
        else RefreshUIUsingBundle(ServerService.GetCatalogItem(_id), _duplicateMultiplier: _amount);
    }

    /// <summary>Shows the first item of a bundle that has a picture, or else its first currency.</summary>
    /// <param name="_duplicateMultiplier">How many of the bundle there are.</param>
    public virtual void RefreshUIUsingBundle(
        ICatalogItem? _bundle, bool _doSetRewardSprite = true, bool _useMultipleCashSprites = false, int _duplicateMultiplier = 1)
    {
        if (_bundle is null || _bundle.BundleItems.Count + _bundle.BundleCurrencies.Count == 0) return;
        foreach (var entry in _bundle.BundleItems)
        {
            if (Images.GetItemSprite(entry.Id) is null) continue;
            if (RewardLook.OfItem(entry.Id, entry.Quantity * _duplicateMultiplier) is { } item) Show(item, _doSetRewardSprite);
            return;
        }
        int amount = _bundle.BundleCurrencies.Count > 0 ? _duplicateMultiplier * _bundle.BundleCurrencies[0].Quantity : 0;
        Show(new(Images.GetBundleCashSprite(_bundle, 0, _useMultipleCashSprites), amount), _doSetRewardSprite);
    }

    /// <param name="_duplicateMultiplier">How many of it there are.</param>
    public virtual void RefreshItemUIUsingNonBundle(
        ICatalogItem? _reward, bool _doSetRewardSprite = true, bool _useMultipleCashSprites = false, int _duplicateMultiplier = 1)
    {
        if (_reward is null) throw new InvalidOperationException("Reward is null");
        if (_reward.BundleItems.Count + _reward.BundleCurrencies.Count >= 2)
            throw new InvalidOperationException("Expecting single reward. Please check you're using the right function.");
        var look = RewardLook.OfItem(_reward.ItemId, _duplicateMultiplier)
            ?? new(Images.GetBundleCashSprite(_reward, 0, _useMultipleCashSprites), _duplicateMultiplier);
        Show(look, _doSetRewardSprite);
    }

    public virtual void RefreshCashUI(string? _cashId, int _amount, bool _doSetRewardSprite = true, bool _useMultipleCashSprites = false)
    {
        if (_cashId is null) throw new InvalidOperationException("ID is null");
        Show(new(Images.GetBundleCashSprite(_cashId, _useMultipleCashSprites), _amount), _doSetRewardSprite);
    }

    public void ManuallySetSprite(Sprite? _sprite)
    {
        if (rewardImage == null) throw new InvalidOperationException("reward image hasnt been set");
        rewardImage.Sprite = _sprite;
        rewardImage.Enabled = _sprite is not null;
    }

    public void ManuallySetText(string _text) => rewardLabel.OrNull()?.SetTextDirectly(_text);

    public void ManuallySetText(LocID _locId, LocSubstring[]? _substrings) => rewardLabel.OrNull()?.Set(_locId, _substrings);

    public void ManuallySetUnlimitedStickerActive(bool _active) => unlimitedImage.OrNull()?.SetActive(_active);

    public void Show(RewardLook _look, bool _doSetRewardSprite = true)
    {
        ManuallySetUnlimitedStickerActive(_look is { IsTimed: true, IsHearts: false });
        if (_look.Sprite is null) ManuallySetText("");
        else rewardLabel.OrNull()?.Set(_look.Text);
        if (_doSetRewardSprite) ManuallySetSprite(_look.Sprite);
    }
}

/// <summary>A reward whose picture can fly to where it belongs.</summary>
public sealed class UI_BoosterRewardDisplayWithFlyout : UI_BoosterRewardDisplay
{
    [Authored] FlyoutParticles flyout = new() { MaxParticles = 1 };

    Transform? start;

    public bool FlyoutIsSetUp => Sprite is not null && flyout.EndTarget is not null;

    /// <param name="_transform">Null starts at the picture itself.</param>
    public void SetFlyoutStartTransform(Transform? _transform) => start = _transform;

    public void SetFlyoutEndTarget(Transform _transform) => flyout.EndTarget = _transform;

    public void SetFlyoutParent(Transform _transform) => flyout.Parent = _transform;

    public void SetOnParticalDestroyedDelegate(FlyoutParticles.OnParticlesDestroyedDelegate? _callback) =>
        flyout.OnParticlesDestroyed = _callback;

    /// <summary>Ends when the picture has arrived.</summary>
    public Task RewardFlyoutTask(CancellationToken _cancel = default)
    {
        flyout.SetSprite(Sprite);
        flyout.Parent ??= Transform;
        flyout.StartTarget = start ?? rewardImage!.Transform;
        return flyout.SpawnFlyoutParticles(1, cancellationToken: _cancel);
    }
}
