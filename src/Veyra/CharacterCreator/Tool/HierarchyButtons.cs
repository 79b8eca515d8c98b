using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>An entry of one of a row's lists.</summary>
public abstract class HierarchyButton : UICharacterCustomisationComponentBase
{
    [Authored] SceneObject selectedHierarchyRef = null!;

    /// <summary>Marks entries that the game doesn't show.</summary>
    [Authored] protected SceneObject hiddenHierarchyRef = null!;

    /// <summary>Its index in the list; -1 for the button that means no style.</summary>
    [NotAuthored] public int Index { get; private set; }

    protected StylesCategoryHierarchy Row { get; private set; } = null!;

    public void ToggleSelectionState(bool on) => selectedHierarchyRef.SetActive(on);

    protected void Place(StylesCategoryHierarchy row, int index, bool isSelected)
    {
        (Row, Index) = (row, index);
        ToggleSelectionState(isSelected);
    }
}

public sealed class StylesButton : HierarchyButton
{
    [Authored] Label styleNameTextRef = null!, skinNameTextRef = null!, priceTextRef = null!;
    [Authored] Image styleIconImgRef = null!;

    CancellationTokenSource? cancelIconRenderingSource;

    public StyleCustomisationItemsContents? Style => Row.StylesSaveData.ElementAtOrDefault(Index);

    public void Show(StylesCategoryHierarchy row, int styleIndex, bool isSelected)
    {
        Place(row, styleIndex, isSelected);
        styleIconImgRef.Sprite = Style is null
            ? CharacterCreatorMenu.NoneIcon
            : CharacterCreatorMenu.CharacterCreatorConfig.GetGenericIconForCategory(row.MainCustomisationCategory.ToString());
        Refresh();
    }

    public override void Refresh()
    {
        cancelIconRenderingSource?.Cancel();
        if (!IsActiveAndEnabled) return;
        var style = Style;
        string skin = style?.styleSkinValues.Values.FirstOrDefault()?.skinName ?? "";
        hiddenHierarchyRef.SetActive(style is { showStyleInGame: false });
        skinNameTextRef.Text = $"{CharacterCustomisationConsts.ShortName(skin)}";
        var names = CharacterCreatorMenu.StylesPanel.Names;
        styleNameTextRef.Text = style is null ? "NONE" : names.Find(style.displayNameLocId).FirstOrDefault("");
        priceTextRef.Text = style is null ? "" : PeopleCheck.PriceOf(style);
        if (style != null) SetIcon(style, (cancelIconRenderingSource = new()).Token).Forget();
    }

    public void UI_StyleButtonClicked() => Row.OnClickedStyleButton(this);

    protected override void OnDisable() => cancelIconRenderingSource?.Cancel();

    async Task SetIcon(StyleCustomisationItemsContents style, CancellationToken cancel)
    {
        // Icons are cached, so don't render one for every colour that the picker passes.
        await Wait.Until(() => Menu.CurrentlyOpenPopupMenuType is null || cancel.IsCancellationRequested, Lifetime);
        var icon = await CharacterCreatorMenu.StyleIconGenerator.RenderStyleIcon(style.styleSkinValues, 0, cancel);
        if (icon != null && !cancel.IsCancellationRequested) styleIconImgRef.Sprite = icon;
    }
}

public sealed class ColourPresetButton : HierarchyButton
{
    [Authored] Graphic swatch = null!;

    /// <summary>The actual entry in the row's list.</summary>
    [NotAuthored] public ColourPreset Preset { get; private set; } = null!;

    public void Show(StylesCategoryHierarchy row, ColourPreset preset, int index, bool isSelected)
    {
        Place(row, index, isSelected);
        ShowUpdatedInfo(Preset = preset);
    }

    public void ShowUpdatedInfo(ColourPreset preset)
    {
        Preset.Copy(preset);
        swatch.Color = preset.colourValue;
        hiddenHierarchyRef.SetActive(!preset.showInGame);
    }

    public void UI_ColourPresetButtonClicked() => Row.OnClickedColourPresetButton(this);
}

public sealed class MaterialPresetButton : HierarchyButton
{
    [Authored] Graphic swatch = null!;

    /// <inheritdoc cref="ColourPresetButton.Preset"/>
    [NotAuthored] public MaterialPreset Preset { get; private set; } = null!;

    public void Show(StylesCategoryHierarchy row, MaterialPreset preset, int index, bool isSelected)
    {
        Place(row, index, isSelected);
        ShowUpdatedInfo(Preset = preset);
    }

    public void ShowUpdatedInfo(MaterialPreset preset)
    {
        Preset.Copy(preset);
        swatch.Color = preset.displayColour;
        hiddenHierarchyRef.SetActive(!preset.showInGame);
    }

    public void UI_MaterialSwatchButtonClicked() => Row.OnClickedMaterialPresetButton(this);
}
