using Veyra.UI;
using static Veyra.CharacterCreator.CharacterCreatorMenu;
using static Veyra.CharacterCreator.CharacterCustomisationConfig;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

// The row's colours and materials.
partial class StylesCategoryHierarchy
{
    /// <summary>Offered if a slot has no swatches yet.</summary>
    static readonly Color[] firstColours = [Color.White, Color.Black, new(1, 0, 0), new(0, 1, 0), new(0, 0, 1)];

    [Authored] SceneObject colourPresetsTextHeaderRef = null!, colourPresetParentRef = null!, colourPresetButtonTemplateRef = null!;
    [Authored] SceneObject materialPresetsTextHeaderRef = null!, materialPresetParentRef = null!, materialPresetButtonTemplateRef = null!;

    readonly List<ColourPresetButton> existingColourPresetButtons = [];
    readonly List<MaterialPresetButton> existingMaterialPresetButtons = [];
    SlotList<ColourPreset> colours = null!;
    SlotList<MaterialPreset> materials = null!;

    /// <summary>The slots that its colours tint.</summary>
    [NotAuthored] public List<string> CustomisationCategoriesToColour { get; private set; } = [];

    [NotAuthored] public ColourPresetButton? CurrentlySelectedColourButton { get; private set; }

    [NotAuthored] public MaterialPresetButton? CurrentlySelectedMaterialButton { get; private set; }

    public bool HasColoursSwatchesEnabled =>
        Rules.swatchesType.HasFlag(SwatchesType.UseColourSwatches) && CustomisationCategoriesToColour.Count > 0;

    public bool HasMaterialSwatchesEnabled =>
        Rules.swatchesType.HasFlag(SwatchesType.UseMaterialSwatches) && Rules.assignableSwatchMaterials.Length > 0;

    public void OnClickedColourPresetButton(ColourPresetButton button)
    {
        if (button == CurrentlySelectedColourButton)
        {
            // A copy, as the stored swatch follows each change, and closing restores this.
            var opened = new ColourPreset();
            opened.Copy(button.Preset);
            Menu.OpenPopupWindow(WindowPopupType.EditColourSwatchMenu, new EditColourSwatchPopupWindow.ColourSwatchPopupArgs(
                Slot, opened, OnColourValueModified, null, OnDeleteCurrentlySelectedColour, OnConfirmColourModifications));
            return;
        }
        CurrentlySelectedColourButton = Select(CurrentlySelectedColourButton, button);
        OnColourValueModified(button.Preset);
    }

    public void OnColourValueModified(ColourPreset preset)
    {
        CurrentlySelectedColourButton?.ShowUpdatedInfo(preset);
        foreach (string slot in CustomisationCategoriesToColour) Model.SetPartColour(slot, preset.colourValue);
    }

    public void OnDeleteCurrentlySelectedColour() => colours.Remove(CurrentlySelectedColourButton);

    public void OnConfirmColourModifications() => colours.Save();

    public void UI_AddColourPreset() => colours.Add(new());

    public void UI_ReorderColourPresetLeft() => colours.Move(CurrentlySelectedColourButton, -1);

    public void UI_ReorderColourPresetRight() => colours.Move(CurrentlySelectedColourButton, 1);

    public void OnClickedMaterialPresetButton(MaterialPresetButton button)
    {
        if (button == CurrentlySelectedMaterialButton)
        {
            var opened = new MaterialPreset();
            opened.Copy(button.Preset);
            Menu.OpenPopupWindow(WindowPopupType.EditMaterialSwatchMenu, new EditMaterialSwatchPopupWindow.MaterialSwatchPopupArgs(
                Slot, opened, OnMaterialSwatchInfoModified, null, OnMaterialSwatchDeleted, OnMaterialSwatchChangesConfirmed));
            return;
        }
        CurrentlySelectedMaterialButton = Select(CurrentlySelectedMaterialButton, button);
        OnMaterialSwatchInfoModified(button.Preset);
    }

    public void OnMaterialSwatchInfoModified(MaterialPreset preset)
    {
        CurrentlySelectedMaterialButton?.ShowUpdatedInfo(preset);
        Model.SetPartMaterialName(Slot, preset.materialName);
    }

    public void OnMaterialSwatchDeleted() => materials.Remove(CurrentlySelectedMaterialButton);

    public void OnMaterialSwatchChangesConfirmed() => materials.Save();

    public void UI_AddMaterialPreset() => materials.Add(new());

    public void UI_ReorderMaterialPresetLeft() => materials.Move(CurrentlySelectedMaterialButton, -1);

    public void UI_ReorderMaterialPresetRight() => materials.Move(CurrentlySelectedMaterialButton, 1);

    void ShowSwatches()
    {
        var linked = CharacterCreatorMenu.CharacterCustomisationConfig.GetColourLinkedCategories(MainCustomisationCategory);
        var tinted = linked.Select(slot => slot.categoryId).Prepend(Slot).Where(slot => RulesOf(slot).canBeTinted);
        CustomisationCategoriesToColour = [.. tinted.Except(alreadyColouredCategories)];
        ShowColours();
        ShowMaterials();
    }

    void ShowColours()
    {
        var suggested = firstColours.Select(colour => new ColourPreset { colourValue = colour });
        colours = new(this, Wardrobe.colourPresetsSaveData.colourPresetsPerCustomisationCategory, suggested);
        var shown = HasColoursSwatchesEnabled ? colours.Items : [];
        colourPresetsTextHeaderRef.SetActive(HasColoursSwatchesEnabled);
        colourPresetParentRef.SetActive(HasColoursSwatchesEnabled);
        existingColourPresetButtons.Fill(shown.Count, colourPresetButtonTemplateRef, colourPresetParentRef);
        int worn = shown.FindIndex(swatch => (Color)swatch.colourValue == Model.GetPartColour(Slot));
        for (int index = 0; index < shown.Count; index++) existingColourPresetButtons[index].Show(this, shown[index], index, index == worn);
        CurrentlySelectedColourButton = existingColourPresetButtons.ElementAtOrDefault(worn);
    }

    void ShowMaterials()
    {
        var suggested = Rules.assignableSwatchMaterials.Select(material => new MaterialPreset { materialName = material.Name });
        materials = new(this, Wardrobe.materialPresetsSaveData.materialPresetsPerCustomisationCategory, suggested);
        var shown = HasMaterialSwatchesEnabled ? materials.Items : [];
        materialPresetsTextHeaderRef.SetActive(HasMaterialSwatchesEnabled);
        materialPresetParentRef.SetActive(HasMaterialSwatchesEnabled);
        existingMaterialPresetButtons.Fill(shown.Count, materialPresetButtonTemplateRef, materialPresetParentRef);
        int worn = shown.FindIndex(swatch => swatch.materialName == Model.GetPartMaterialName(Slot));
        for (int index = 0; index < shown.Count; index++)
            existingMaterialPresetButtons[index].Show(this, shown[index], index, index == worn);
        CurrentlySelectedMaterialButton = existingMaterialPresetButtons.ElementAtOrDefault(worn);
    }
}
