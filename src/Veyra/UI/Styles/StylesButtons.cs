using Larkspur.Utilities;
using Veyra.CharacterCreator;
using Veyra.Server;
using static Veyra.CharacterCreator.CharacterCreatorGameSpecificConsts.StylesInfo;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.UI;

/// <summary>A pooled button on a styles panel.</summary>
public abstract class StylesBtn : BaseBehaviour
{
    /// <summary>Shown while it is selected.</summary>
    [Authored] SceneObject selectedHierarchy = null!;

    [NotAuthored] public PNL_StylesBase StylesPanel { get; internal set; } = null!;

    public bool IsActive => Object.ActiveSelf;

    public bool IsSelected => selectedHierarchy.ActiveSelf;

    public virtual void ToggleSelectionState(bool on) => selectedHierarchy.SetActive(on);

    public virtual void Hide() => Object.SetActive(false);
}

/// <summary>A pool of buttons of one kind under one parent. Hidden ones are free; none is ever destroyed.</summary>
public sealed class StylesBtnPool<T> where T : StylesBtn
{
    [Authored] SceneObject parent = null!;
    [Authored] T template = null!;

    readonly List<T> buttons = [];

    public IEnumerable<T> Shown => buttons.Where(button => button.IsActive);

    /// <summary>Takes the next free one, shown and not selected.</summary>
    public T Take(PNL_StylesBase panel)
    {
        if (buttons.Find(button => !button.IsActive) is not { } free) buttons.Add(free = template.Instantiate(parent, inactive: true));
        free.StylesPanel = panel;
        free.ToggleSelectionState(false);
        free.Object.SetActive(true);
        return free;
    }

    /// <summary>Null selects none.</summary>
    public void Select(T? chosen)
    {
        foreach (var button in Shown) button.ToggleSelectionState(button == chosen);
    }

    public void HideAll() => buttons.ForEach(button => button.Hide());
}

/// <summary>The tab of a slot, or of slots that are offered together.</summary>
public sealed class StylesCategorySelectionTab : StylesBtn
{
    [Authored] Image icon = null!, selectedIcon = null!;
    [Authored] SceneObject notificationBubble = null!;

    Dictionary<string, List<StyleData>> stylesPerRig = [];

    /// <summary>The first slot of its group.</summary>
    public CustomisationSlotCategory CustomisationCategory { get; private set; }

    /// <summary>For the figure on screen.</summary>
    public List<StyleData> StylesData => stylesPerRig.GetValueOrDefault(StylesPanel.RigId) ?? [];

    public void Show(CustomisationSlotCategory category, Dictionary<string, List<StyleData>> stylesPerRig)
    {
        (CustomisationCategory, this.stylesPerRig) = (category, stylesPerRig);
        icon.Sprite = selectedIcon.Sprite = StylesPanel.GetIconForCategory(category);
        UpdateNotification();
    }

    public void UpdateNotification() =>
        notificationBubble.SetActive(!ServerService.User.IsNewUser && StylesData.Exists(StylesItemBtn.IsNews));

    public void UI_CategoryTabPressed() => StylesPanel.Press(() => StylesPanel.OnCategoryTabBtnPressed(this));
}

/// <summary>One of the wardrobe's collections: looks, clothes or accessories.</summary>
public sealed class StylesCategoryCollectionBtn : BaseBehaviour
{
    [Authored] StyleCollectionType styleType = StyleCollectionType.Appearance;
    [Authored] Selectable button = null!;
    [Authored] SceneObject notificationBubble = null!;

    PNL_Styles stylesCategoryPanel = null!;

    public StyleCollectionType StyleType => styleType;

    /// <summary>By tab and rig id.</summary>
    public Dictionary<CustomisationSlotCategory, Dictionary<string, List<StyleData>>> ApplicableStyles { get; private set; } = [];

    public void Show(PNL_Styles panel, Dictionary<CustomisationSlotCategory, Dictionary<string, List<StyleData>>> applicableStyles)
    {
        (stylesCategoryPanel, ApplicableStyles) = (panel, applicableStyles);
        var styles = ApplicableStyles.Values.SelectMany(perRig => perRig.GetValueOrDefault(panel.RigId) ?? []).ToList();
        button.Interactable = styles.Count > 0;
        notificationBubble.SetActive(styles.Exists(StylesItemBtn.IsNews));
    }

    public void UI_StylesCategoryButtonPressed() => stylesCategoryPanel.Press(() => stylesCategoryPanel.OnStylesCollectionBtnPressed(this));
}

public sealed class StylesColourPresetBtn : StylesBtn
{
    [Authored] Graphic colour = null!;

    public ColourPreset ColourPresetData { get; private set; } = new();

    public void Show(ColourPreset preset) => (ColourPresetData, colour.Color) = (preset, preset.colourValue);

    public void UI_ColourPresetPressed() => StylesPanel.OnColourPresetButtonPressed(this);
}

public sealed class StylesMaterialPresetBtn : StylesBtn
{
    [Authored] Graphic colour = null!;

    public MaterialPreset MaterialPresetData { get; private set; } = new();

    public void Show(MaterialPreset preset) => (MaterialPresetData, colour.Color) = (preset, preset.displayColour);

    public void UI_MaterialPresetPressed() => StylesPanel.OnMaterialPresetButtonPressed(this);
}
