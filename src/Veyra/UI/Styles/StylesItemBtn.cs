using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.CharacterCreator;
using Veyra.Events;
using Veyra.Progression;
using Veyra.Server;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.UI;

/// <summary>One style in the grid: its icon, and its price or its lock.</summary>
public sealed class StylesItemBtn : StylesBtn
{
    const float FadeSeconds = 0.2f, PopSeconds = 0.3f;

    static readonly LocID OpensWithChapter = "#-1643345257", NotOnSale = "#-401576276";

    /// <summary>A new icon fades in over the old one.</summary>
    [Authored] Image icon = null!, crossFadeIcon = null!;
    [Authored] SceneObject loadingIcon = null!, noneContent = null!, notificationBubble = null!, premiumHierarchy = null!;
    [Authored] SceneObject lockedHierarchy = null!, ownedHierarchy = null!, equipped = null!, preview = null!;
    [Authored] UILocLabelBase lockedLabel = null!;
    [Authored] PriceTag price = null!;
    [Authored] Color priceColour = Color.White, notEnoughColour = Color.White;

    CancellationTokenSource? renderIconCancellationSource;
    Tween revealTween;

    /// <summary>What the icon was drawn for, or is being drawn for.</summary>
    (ColourPreset? Colour, MaterialPreset? Material)? iconSwatches;

    public StyleData StyleData { get; private set; } = null!;

    public bool IsLocked { get; private set; }

    /// <summary>Whether it stands for wearing nothing there.</summary>
    public bool IsRemoveButton => StyleData.StyleId.StartsWith(CharacterCustomisationConsts.None, StringComparison.Ordinal);

    /// <summary>The swatches that the player has chosen for it since its tab was opened.</summary>
    [NotAuthored] public (ColourPreset? Colour, MaterialPreset? Material) Swatches { get; set; }

    /// <summary>Whether a style gets a bubble: it is new, and the player can afford it.</summary>
    public static bool IsNews(StyleData style) => style.NeedsNotificationMark && style.Purchasable();

    public void Show(StyleData style)
    {
        (StyleData, Swatches, iconSwatches) = (style, default, null);
        icon.Enabled = crossFadeIcon.Enabled = false;
        noneContent.SetActive(IsRemoveButton);
        loadingIcon.SetActive(!IsRemoveButton);
        premiumHierarchy.SetActive(style.PurchaseCost != 0 && style.PurchaseCurrencyType == Currency.CoinTokensCode);
        // A style is announced once.
        notificationBubble.SetActive(IsNews(style));
        if (notificationBubble.ActiveSelf) style.NeedsNotificationMark = false;
        ShowOwnership();
    }

    /// <summary>Updates it to what the player owns now.</summary>
    public void ShowOwnership()
    {
        bool isOwned = StyleData.IsOwned();
        IsLocked = StyleData.IsLocked();
        lockedHierarchy.SetActive(IsLocked);
        if (IsLocked) ShowLock(lockedLabel);
        ownedHierarchy.SetActive(isOwned && StyleData.CatalogItem != null && !ServerService.User.IsNewUser);
        equipped.SetActive(isOwned);
        preview.SetActive(!isOwned);
        price.Object.SetActive(!IsLocked && !isOwned && StyleData.PurchaseCost != 0);
        if (!price.Object.ActiveSelf) return;
        price.Show(Service.Get<UIIconService>().GetCurrencyIcon(StyleData.PurchaseCurrencyType), $"{StyleData.PurchaseCost:00}");
        price.Amount.Color = StyleData.Purchasable() ? priceColour : notEnoughColour;
    }

    /// <summary>Says on a label what unlocks the style.</summary>
    public void ShowLock(UILocLabelBase label)
    {
        if (Service.Get<ProgressionSystemService>().ProgressionSystem.TryGetStyleUnlockedChapter(StyleData.StyleId, out int chapter))
            label.Set(OpensWithChapter, [new LocSubstring($"{chapter}")]);
        else label.Set(NotOnSale);
    }

    public override void ToggleSelectionState(bool on)
    {
        if (on && !IsSelected)
        {
            notificationBubble.SetActive(false);
            equipped.Transform.LocalScale = new(0.92f);
            equipped.Transform.TweenScale(Vector3.One, PopSeconds).WithEase(Ease.OutBack);
        }
        base.ToggleSelectionState(on);
    }

    /// <summary>Renders the icon, unless it already shows these swatches.</summary>
    public async Task LoadIconSprite(ColourPreset? colour, MaterialPreset? material, CharacterSkinSaveData look)
    {
        if (IsRemoveButton || iconSwatches == (colour, material)) return;
        iconSwatches = (colour, material);
        renderIconCancellationSource?.Cancel();
        var token = (renderIconCancellationSource = new()).Token;
        var sprite = await Service.Get<StyleIconRenderService>().RenderStyleIcon(StyleData, colour, material, look, token);
        if (token.IsCancellationRequested || IsDestroyed) return;
        // The icons were released meanwhile: the next refresh asks again.
        if (sprite is null) iconSwatches = null;
        else Reveal(sprite);
    }

    public void UI_OnStyleItemPressed()
    {
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = PNL_StylesBase.ScreenName, ButtonId = "clothing_item_tap" });
        StylesPanel.Press(() => StylesPanel.OnStyleElementButtonPressed(this, isNewCategory: false));
    }

    protected override void OnDisable()
    {
        renderIconCancellationSource?.Cancel();
        revealTween.Kill();
    }

    void Reveal(Sprite sprite)
    {
        revealTween.Kill();
        loadingIcon.SetActive(false);
        (crossFadeIcon.Sprite, crossFadeIcon.Enabled) = (icon.Sprite, icon.Enabled);
        (icon.Sprite, icon.Enabled, icon.Color.a) = (sprite, true, 0);
        revealTween = Tween.To(() => icon.Color.a, alpha => icon.Color.a = alpha, 1, FadeSeconds)
            .WithEase(Ease.InOutQuad).OnComplete(() => crossFadeIcon.Enabled = false);
    }
}
