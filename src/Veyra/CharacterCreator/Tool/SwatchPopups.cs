using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>Edits a copy of a colour swatch, and reports each change. Closing reports the original swatch.</summary>
public sealed class EditColourSwatchPopupWindow : PopupWindowBase
{
    public readonly record struct ColourSwatchPopupArgs(
        string customisationCategory, ColourPreset currentColour, Action<ColourPreset>? onColourSwatchInfoChanged,
        Action? onColourSwatchReverted, Action? onColourSwatchDeleted, Action? onColourSwatchChangesConfirmed);

    [Authored] Graphic colourInputImgRef = null!;
    [Authored] Toggle showSwatchInGameToggleRef = null!, showSwatchInFTUEToggleRef = null!;

    readonly ColourPreset updatedColourSwatchInfo = new();
    ColourSwatchPopupArgs args;

    public override void Refresh()
    {
        if (windowArgs is not ColourSwatchPopupArgs given) return;
        args = given;
        updatedColourSwatchInfo.Copy(args.currentColour);
        showSwatchInGameToggleRef.SetWithoutNotify(args.currentColour.showInGame);
        showSwatchInFTUEToggleRef.SetWithoutNotify(args.currentColour.showInFTUE);
        OnColourModified(args.currentColour.colourValue);
    }

    public void UI_ColourButtonPressed() => RequestEditColourPopup(updatedColourSwatchInfo.colourValue, OnColourModified);

    public void UI_OnSwatchInfoModified()
    {
        updatedColourSwatchInfo.showInGame = showSwatchInGameToggleRef.Value;
        updatedColourSwatchInfo.showInFTUE = showSwatchInFTUEToggleRef.Value;
        args.onColourSwatchInfoChanged?.Invoke(updatedColourSwatchInfo);
    }

    public void UI_SaveSwatch()
    {
        args.onColourSwatchChangesConfirmed?.Invoke();
        Close();
    }

    public void UI_DeleteSwatch()
    {
        args.onColourSwatchDeleted?.Invoke();
        Close();
    }

    public override void UI_Close()
    {
        args.onColourSwatchInfoChanged?.Invoke(args.currentColour);
        args.onColourSwatchReverted?.Invoke();
        Close();
    }

    void OnColourModified(Color colour)
    {
        updatedColourSwatchInfo.colourValue = colourInputImgRef.Color = colour;
        UI_OnSwatchInfoModified();
    }
}

/// <summary>Edits a copy of a material swatch, and reports each change. Closing reports the original swatch.</summary>
public sealed class EditMaterialSwatchPopupWindow : PopupWindowBase
{
    public readonly record struct MaterialSwatchPopupArgs(
        string customisationCategory, MaterialPreset currentMaterial, Action<MaterialPreset>? onMaterialInfoChanged,
        Action? onMaterialReverted, Action? onMaterialDeleted, Action? onMaterialChangesConfirmed);

    [Authored] Graphic colourInputImgRef = null!;
    [Authored] Dropdown materialsDropdownSelectableRef = null!;
    [Authored] Toggle showSwatchInGameToggleRef = null!, showSwatchInFTUEToggleRef = null!;

    readonly MaterialPreset updateMaterialPresetInfo = new();
    MaterialSwatchPopupArgs args;

    /// <exception cref="InvalidOperationException">The slot has no materials to choose from.</exception>
    public override void Refresh()
    {
        if (windowArgs is not MaterialSwatchPopupArgs given) return;
        args = given;
        var offered = CharacterCreatorMenu.CharacterCustomisationConfig.GetCustomisationData(args.customisationCategory);
        if (offered.assignableSwatchMaterials.Length == 0)
            throw new InvalidOperationException($"Assignable Swatch Materials for {args.customisationCategory} is empty. "
                + "Please add some materials before trying to edit Swatch Data.");
        updateMaterialPresetInfo.Copy(args.currentMaterial);
        showSwatchInGameToggleRef.SetWithoutNotify(args.currentMaterial.showInGame);
        showSwatchInFTUEToggleRef.SetWithoutNotify(args.currentMaterial.showInFTUE);
        materialsDropdownSelectableRef.Options = [.. offered.assignableSwatchMaterials.Select(material => material.Name)];
        materialsDropdownSelectableRef.SetWithoutNotify(materialsDropdownSelectableRef.Options.IndexOf(args.currentMaterial.materialName));
        OnColourModified(args.currentMaterial.displayColour);
    }

    public void UI_ColourButtonPressed() => RequestEditColourPopup(updateMaterialPresetInfo.displayColour, OnColourModified);

    public void UI_OnMaterialInfoModified()
    {
        updateMaterialPresetInfo.materialName = materialsDropdownSelectableRef.Chosen;
        updateMaterialPresetInfo.showInGame = showSwatchInGameToggleRef.Value;
        updateMaterialPresetInfo.showInFTUE = showSwatchInFTUEToggleRef.Value;
        args.onMaterialInfoChanged?.Invoke(updateMaterialPresetInfo);
    }

    public void UI_SaveMaterial()
    {
        args.onMaterialChangesConfirmed?.Invoke();
        Close();
    }

    public void UI_DeleteMaterial()
    {
        args.onMaterialDeleted?.Invoke();
        Close();
    }

    public override void UI_Close()
    {
        args.onMaterialInfoChanged?.Invoke(args.currentMaterial);
        args.onMaterialReverted?.Invoke();
        Close();
    }

    void OnColourModified(Color colour)
    {
        updateMaterialPresetInfo.displayColour = colourInputImgRef.Color = colour;
        UI_OnMaterialInfoModified();
    }
}

/// <summary>Edits one colour, and reports each change. Closing reports the original colour.</summary>
public sealed class EditColourPopupWindow : PopupWindowBase
{
    public readonly record struct ColourPopupArgs(
        Color currentColour, Action<Color>? onColourChanged, Action? onColourReverted, Action? onColourChangesConfirmed);

    [Authored] UIColourSelector colourSelectorRef = null!;

    ColourPopupArgs args;

    public override void Initialise() => colourSelectorRef.Initialise();

    public override void Refresh()
    {
        if (windowArgs is not ColourPopupArgs given) return;
        args = given;
        colourSelectorRef.Show(args.currentColour, args.onColourChanged);
        args.onColourChanged?.Invoke(args.currentColour);
    }

    public void UI_SaveColour()
    {
        args.onColourChangesConfirmed?.Invoke();
        Close();
    }

    public override void UI_Close()
    {
        args.onColourChanged?.Invoke(args.currentColour);
        args.onColourReverted?.Invoke();
        Close();
    }
}
