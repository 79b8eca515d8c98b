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
    [Authored] Color plainInk = Color.White, selectedInk = Color.White;

    Action? onChoiceSelectedCallback;
    CancellationTokenSource? cancelIconSource;

    protected virtual Color RestingInk => plainInk;

    public virtual void ShowItem(NarrativeLocHandler text, ClothingChoiceInfo outfit, Action? onSelected)
    {
        onChoiceSelectedCallback = onSelected;
        Object.SetActive(true);
        text.ShowTextOnComponent(itemNameTextRef);
        ToggleSelectionState(false);

        cancelIconSource?.Cancel();
        itemIconImgRef.Enabled = false;
        keepCurrentObjRef.SetActive(outfit.clothingChoice == ClothingChoice.KeepCurrentClothes);
        if (!keepCurrentObjRef.ActiveSelf) DrawIcon(outfit, (cancelIconSource = new()).Token).Forget();
    }

    public void ToggleSelectionState(bool onOrOff)
    {
        selectionObjHierarchy.SetActive(onOrOff);
        paper.Ink = onOrOff ? selectedInk : RestingInk;
    }

    public void Hide()
    {
        cancelIconSource?.Cancel();
        Object.SetActive(false);
    }

    public void UI_WhenChoiceSelected()
    {
        if (onChoiceSelectedCallback is null) EngineLog.Error("onChoiceSelectedCallback is set to null. Cannot return callback", this);
        onChoiceSelectedCallback?.Invoke();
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
            : renderer.RenderStyleIcon(styles, category, IconPixels, cancel, _forceCharacter: true));
        if (icon != null && !cancel.IsCancellationRequested) (itemIconImgRef.Sprite, itemIconImgRef.Enabled) = (icon, true);
    }
}

/// <summary>A tag that can carry a price.</summary>
public sealed class NarrativeItemChoicePremiumButton : NarrativeItemChoiceButton
{
    [Authored] StoryPrice price = null!;
    [Authored] Color premiumInk = Color.White;

    protected override Color RestingInk => price.Object.ActiveSelf ? premiumInk : base.RestingInk;

    public override void ShowItem(NarrativeLocHandler text, ClothingChoiceInfo outfit, Action? onSelected)
    {
        price.Object.SetActive(false);
        base.ShowItem(text, outfit, onSelected);
    }

    /// <param name="onSelected">Is told whether the player can pay.</param>
    public void ShowPremiumItem(NarrativeLocHandler text, ClothingChoiceInfo outfit, string currency, int cost, Action<bool> onSelected)
    {
        price.Object.SetActive(true);
        price.SetCost(currency, cost);
        base.ShowItem(text, outfit, () => onSelected(price.CanPay));
    }
}
