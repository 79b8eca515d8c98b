using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Utilities;
using Veyra.CharacterCreator;
using Veyra.StoryScenes;
using static Veyra.StoryScenes.EventClothingSelectionNode;

namespace Veyra.UI;

/// <summary>The tag of one outfit, with a picture of the player in it.</summary>
public class NarrativeItemChoiceButton : BaseBehaviour
{
    const int IconPixels = 256;

    [Authored] UILocLabelBase itemNameTextRef = null!;
    [Authored] Image itemIconImgRef = null!, paper = null!;
    [Authored] SceneObject keepCurrentObjRef = null!, selectionObjHierarchy = null!;
    [Authored] Color plainInk = Color.White, selectedInk = Color.White, unavailableInk = Color.White;
    [Authored] CanvasGroup contents = null!;

    /// <summary>Shown if a picture is missing.</summary>
    [Authored] Sprite noneIconRef = null!;

    /// <summary>The opacity of an outfit that isn't available.</summary>
    [Authored] float unavailableOpacity = 0.5f;

    Action? onChoiceSelectedCallback;
    CancellationTokenSource? cancelIconSource;
    bool isEnabled = true;

    protected virtual Color RestingInk => plainInk;

    /// <param name="showEnabledState">False shows it as unavailable; it then takes no press.</param>
    public void ShowItem(NarrativeLocHandler text, ClothingChoiceInfo outfit, Action? onSelected, bool showEnabledState = true)
    {
        SetButtonInfo(text, showEnabledState, onSelected);
        itemIconImgRef.Enabled = false;
        keepCurrentObjRef.SetActive(outfit.clothingChoice == ClothingChoice.KeepCurrentClothes);
        if (!keepCurrentObjRef.ActiveSelf) DrawIcon(outfit, (cancelIconSource = new()).Token).Forget();
    }

    /// <inheritdoc cref="ShowItem(NarrativeLocHandler, ClothingChoiceInfo, Action, bool)"/>
    /// <param name="itemIcon">A ready-made picture.</param>
    public void ShowItem(NarrativeLocHandler text, Sprite? itemIcon, Action? onSelected, bool showEnabledState = true)
    {
        SetButtonInfo(text, showEnabledState, onSelected);
        keepCurrentObjRef.SetActive(false);
        (itemIconImgRef.Sprite, itemIconImgRef.Enabled) = (itemIcon ?? noneIconRef, true);
    }

    public void ToggleSelectionState(bool onOrOff)
    {
        selectionObjHierarchy.SetActive(onOrOff);
        paper.Ink = onOrOff ? selectedInk : isEnabled ? RestingInk : unavailableInk;
    }

    public void Hide()
    {
        cancelIconSource?.Cancel();
        Object.SetActive(false);
    }

    public void UI_WhenChoiceSelected()
    {
        if (!isEnabled) return;
        if (onChoiceSelectedCallback is null) EngineLog.Error("onChoiceSelectedCallback is set to null. Cannot return callback", this);
        onChoiceSelectedCallback?.Invoke();
    }

    protected virtual void SetButtonInfo(NarrativeLocHandler text, bool showEnabledState, Action? onSelected)
    {
        (isEnabled, onChoiceSelectedCallback) = (showEnabledState, onSelected);
        Object.SetActive(true);
        text.ShowTextOnComponent(itemNameTextRef);
        contents.Alpha = isEnabled ? 1 : unavailableOpacity;
        ToggleSelectionState(false);
        cancelIconSource?.Cancel();
    }

    async Task DrawIcon(ClothingChoiceInfo outfit, CancellationToken cancel)
    {
        var renderer = Service.Get<StyleIconRenderService>();
        var category = Enum.TryParse(outfit.styleIconCategory, out CustomisationSlotCategory named)
            ? named
            : CustomisationSlotCategory.Body;
        string[] styles = [.. outfit.StylesForPlayer.Select(style => style.styleId)];
        var icon = await (outfit.clothingChoice == ClothingChoice.RemoveClothingCategories
            ? renderer.RenderEmptyMannequin(category, IconPixels, cancel)
            : renderer.RenderStyleIcon(styles, category, IconPixels, cancel, forceCharacter: true));
        if (icon != null && !cancel.IsCancellationRequested) (itemIconImgRef.Sprite, itemIconImgRef.Enabled) = (icon, true);
    }
}

/// <summary>A tag that can carry a price.</summary>
public sealed class NarrativeItemChoicePremiumButton : NarrativeItemChoiceButton
{
    [Authored] StoryPrice price = null!;
    [Authored] Color premiumInk = Color.White;

    protected override Color RestingInk => price.Object.ActiveSelf ? premiumInk : base.RestingInk;

    /// <param name="onSelected">Called with whether the player can pay.</param>
    public void ShowPremiumItem(NarrativeLocHandler text, ClothingChoiceInfo outfit, string currency, int cost, Action<bool> onSelected,
        bool showEnabledState = true)
    {
        ShowItem(text, outfit, () => onSelected(price.CanPay), showEnabledState);
        ShowPrice(currency, cost);
    }

    /// <inheritdoc cref="ShowPremiumItem(NarrativeLocHandler, ClothingChoiceInfo, string, int, Action{bool}, bool)"/>
    public void ShowPremiumItem(NarrativeLocHandler text, Sprite? itemIcon, string currency, int cost, Action<bool> onSelected,
        bool showEnabledState = true)
    {
        ShowItem(text, itemIcon, () => onSelected(price.CanPay), showEnabledState);
        ShowPrice(currency, cost);
    }

    protected override void SetButtonInfo(NarrativeLocHandler text, bool showEnabledState, Action? onSelected)
    {
        ToggleHasPrice(false);
        base.SetButtonInfo(text, showEnabledState, onSelected);
    }

    void ShowPrice(string currency, int cost)
    {
        ToggleHasPrice(true);
        price.SetCost(currency, cost);
        ToggleSelectionState(false);
    }

    void ToggleHasPrice(bool hasPrice)
    {
        price.Object.SetActive(hasPrice);
        GetComponentInChildren<Button>(includeInactive: true)!.WantsMove = hasPrice;
    }
}
