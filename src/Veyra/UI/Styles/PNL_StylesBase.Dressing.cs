using Larkspur.Events;
using Larkspur.Localisation;
using Veyra.CharacterCreator;
using Veyra.Events;
using static Veyra.CharacterCreator.CharacterCustomisationConfig;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.UI;

// Choosing a style and its colour. Each press changes the record and the buttons at once, so that a later press always wins.
partial class PNL_StylesBase
{
    [Authored] UILocLabelBase? styleName, categoryName;

    /// <summary>The player may not own it.</summary>
    StylesItemBtn? currentlySelectedStyleBtn;

    /// <summary>What the player wore before trying on something unpaid; null while all that is worn is owned.</summary>
    Dictionary<string, SkinData>? lookBeforeTrying;

    /// <summary>The chosen style's slot, as a tab may have two.</summary>
    string SelectedCategoryId => currentlySelectedStyleBtn!.StyleData.StyleInfo.customisationCategoryId;

    CustomisationData SelectedRules => Styles.CharacterCustomisationConfig.GetCustomisationData(SelectedCategoryId);

    /// <param name="isNewCategory">Whether the player is only looking: the style is already worn, and stays as it is.</param>
    public async Task OnStyleElementButtonPressed(StylesItemBtn button, bool isNewCategory)
    {
        if (CharacterModelRef is not { } character || button == currentlySelectedStyleBtn) return;
        var style = button.StyleData;
        items.Select(currentlySelectedStyleBtn = button);
        style.NeedsNotificationMark = false;
        if (lookBeforeTrying != null) character.CharacterSkinsSaveData.ApplySkins(lookBeforeTrying);
        lookBeforeTrying = style.IsOwned() ? null : character.CreateRestorePointForCurrentSkinChoices();

        var dressing = isNewCategory ? Task.CompletedTask : ShowSkinsForStyleBtn(button, character);
        ShowSwatches(character, takesFirst: !isNewCategory);
        ShowChoice();
        if (!isNewCategory)
        {
            Audio.Play("Wardrobe_TryOn");
            EventManager.Fire(this, new SelectedCustomisationSkinEvent { styleCardId = style.StyleId, screenTime = ScreenTime });
        }
        await dressing;
        if (isNewCategory || button != currentlySelectedStyleBtn || currentlySelectedSelectionTab is not { } tab) return;
        if (!layout.ViewOf(tab.CustomisationCategory).holdsStill && layout.characterReactions is { Length: > 0 } reactions)
            character.PlayOneShotAnimation(character.AnimationPath(reactions[Chance.Range(0, reactions.Length)]));
    }

    public void OnColourPresetButtonPressed(StylesColourPresetBtn button)
    {
        if (guard.IsBusy || currentlySelectedStyleBtn is null) return;
        Choose(button);
        RefreshStyleButtonIcons();
    }

    public void OnMaterialPresetButtonPressed(StylesMaterialPresetBtn button)
    {
        if (guard.IsBusy || currentlySelectedStyleBtn is null) return;
        Choose(button);
        RefreshStyleButtonIcons();
    }

    public bool IsCharacterWearingStyle(Dictionary<string, SkinData> skins) =>
        CharacterModelRef is { } character
            && skins.All(slot => slot.Value?.skinName == character.GetSkinNameForCustomisationCategory(slot.Key)
                && character.CoverOf(slot.Key) is null);

    /// <summary>Takes off whatever was only tried on. The record is correct at once; the figure follows.</summary>
    protected Task ForceClothingToValidStateOrAskForPurchase()
    {
        var look = lookBeforeTrying;
        lookBeforeTrying = null;
        if (look is null || CharacterModelRef is not { } character) return Task.CompletedTask;
        items.Select(currentlySelectedStyleBtn = null);
        return character.RestoreSkinsViaRestorePoint(look);
    }

    /// <summary>Names the chosen style, or whatever is worn in place of this tab's styles.</summary>
    void ShowChoice()
    {
        string tab = $"{currentlySelectedSelectionTab!.CustomisationCategory}";
        var chosen = currentlySelectedStyleBtn?.StyleData ?? Styles.GetCategoryStyleData(RigId, CharacterModelRef!.CoverOf(tab) ?? tab)
            .Find(style => IsCharacterWearingStyle(style.StyleInfo.styleSkinValues));
        if (chosen != null) styleName?.Set(chosen.StyleInfo.displayNameLocId);
        else styleName?.SetTextDirectly("");
        categoryName?.Set(Styles.GetCustomisationCategoryLocId(chosen?.StyleInfo.customisationCategoryId ?? tab));
        ShowOffer();
        RefreshStyleButtonIcons();
    }

    Task ShowSkinsForStyleBtn(StylesItemBtn button, VeyraCharacterSkinHandler character)
    {
        var own = button.StyleData.StyleInfo.styleSkinValues;
        // Empties the slots that the tab's other styles fill and this one doesn't.
        var skins = currentlySelectedSelectionTab!.StylesData.SelectMany(style => style.StyleInfo.styleSkinValues.Keys)
            .Distinct().Except(own.Keys).ToDictionary(slot => slot, _ => new SkinData());
        foreach (var (slot, skin) in own)
        {
            var present = character.CharacterSkinsSaveData.GetSkinDataForPart(slot);
            var copy = skins[slot] = present.skinName == skin.skinName ? new(present) : character.AsWorn(slot, skin);
            if (slot != SelectedCategoryId || !SelectedRules.saveColourValuePerStyle) continue;
            copy.tintColour = button.Swatches.Colour?.colourValue ?? copy.tintColour;
            copy.materialOverride = button.Swatches.Material?.materialName ?? copy.materialOverride;
        }
        return character.SetSkinsForCategories(skins);
    }

    /// <summary>Shows the slot's swatches if the chosen style supports them, and marks the current one.</summary>
    /// <param name="takesFirst">Whether to apply the first one if it has none of them.</param>
    void ShowSwatches(VeyraCharacterSkinHandler character, bool takesFirst)
    {
        colourPresets.HideAll();
        materialPresets.HideAll();
        string slot = SelectedCategoryId;
        var skeleton = character.GetCachedSkeletonDataAsset(RigId);
        var skin = skeleton.FindSkin(character.CharacterSkinsSaveData.GetSkinNameForPart(slot));
        if (skin is null || !skeleton.TakesInk(skin)) return;

        var swatches = Styles.StylesOf(RigId);
        if (SelectedRules.swatchesType.HasFlag(SwatchesType.UseColourSwatches))
            foreach (var preset in swatches.ColoursOf(slot).Where(preset => preset.showInGame)) colourPresets.Take(this).Show(preset);
        if (SelectedRules.swatchesType.HasFlag(SwatchesType.UseMaterialSwatches))
            foreach (var preset in swatches.MaterialsOf(slot).Where(preset => preset.showInGame)) materialPresets.Take(this).Show(preset);

        var colour = colourPresets.Shown.LastOrDefault(button => button.ColourPresetData.colourValue == character.GetPartColour(slot));
        if ((colour ?? colourPresets.Shown.FirstOrDefault(_ => takesFirst)) is { } chosenColour) Choose(chosenColour);
        string wornMaterial = character.GetPartMaterialName(slot);
        var material = materialPresets.Shown.LastOrDefault(button => button.MaterialPresetData.materialName == wornMaterial);
        if ((material ?? materialPresets.Shown.FirstOrDefault(_ => takesFirst)) is { } chosenMaterial) Choose(chosenMaterial);
    }

    void Choose(StylesColourPresetBtn button)
    {
        colourPresets.Select(button);
        currentlySelectedStyleBtn!.Swatches = (button.ColourPresetData, currentlySelectedStyleBtn.Swatches.Material);
        CharacterModelRef!.SetPartColour(SelectedCategoryId, button.ColourPresetData.colourValue);
    }

    void Choose(StylesMaterialPresetBtn button)
    {
        materialPresets.Select(button);
        currentlySelectedStyleBtn!.Swatches = (currentlySelectedStyleBtn.Swatches.Colour, button.MaterialPresetData);
        CharacterModelRef!.SetPartMaterialName(SelectedCategoryId, button.MaterialPresetData.materialName);
    }

    /// <summary>Clothes are each shown in their own colour; faces, hair, eyes and lips all in the chosen one.</summary>
    void RefreshStyleButtonIcons()
    {
        foreach (var button in items.Shown)
        {
            bool hasItsOwn = currentlySelectedStyleBtn is null || SelectedRules.saveColourValuePerStyle;
            var (colour, material) = (hasItsOwn ? button : currentlySelectedStyleBtn!).Swatches;
            button.LoadIconSprite(colour, material, CharacterModelRef!.CharacterSkinsSaveData).Forget();
        }
        foreach (var tab in tabs.Shown) tab.UpdateNotification();
    }
}
