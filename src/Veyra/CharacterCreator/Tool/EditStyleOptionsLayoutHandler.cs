using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>Edits what a style puts on one slot: skin, material and colour.</summary>
public class EditStyleOptionsLayoutHandler : Component
{
    [Authored] Label displayLabelTextRef = null!;
    [Authored] Dropdown customisationPartDropdownSelectableRef = null!, overrideMaterialDropdownSelectableRef = null!;
    [Authored] Graphic colourInputImgRef = null!;
    [Authored] Image customisationItemIconRef = null!;

    /// <summary>The values behind the entries of the two drop-downs.</summary>
    List<string> customisationItemOptions = [], materialSelectionOptions = [];
    EditStylesPopupWindow editStylesPopupWindow = null!;

    /// <summary>The actual entry in the popup's copy of the style.</summary>
    protected SkinData SkinData { get; private set; } = new();

    public void Show(EditStylesPopupWindow owner, string categoryId, SkinData skinData)
    {
        (editStylesPopupWindow, SkinData) = (owner, skinData);
        var rules = CharacterCreatorMenu.CharacterCustomisationConfig.GetCustomisationData(categoryId);
        displayLabelTextRef.Text = rules.shorthandName + ":";
        customisationItemIconRef.Sprite = CharacterCreatorMenu.CharacterCreatorConfig.GetGenericIconForCategory(categoryId);
        SetupCustomisationPartsSelectable(categoryId);
        SetupOverrideMaterialSelection(rules);
        colourInputImgRef.Object.SetActive(rules.canBeTinted && rules.saveColourValuePerStyle);
        colourInputImgRef.Color = SkinData.tintColour;
        SetupSpecialisedCategoryItems();
    }

    public void UI_SelectCustomisationPart()
    {
        SkinData.skinName = customisationItemOptions[customisationPartDropdownSelectableRef.Value];
        ReportChange();
    }

    public void UI_SelectOverrideMaterial()
    {
        SkinData.materialOverride = materialSelectionOptions[overrideMaterialDropdownSelectableRef.Value];
        ReportChange();
    }

    public void UI_ColourButtonPressed() => editStylesPopupWindow.RequestEditColourPopup(SkinData.tintColour, OnColourModified);

    /// <summary>The controls are shared by the templates of all kinds of handler, so they can't refer to a particular one.</summary>
    protected override void Awake()
    {
        customisationPartDropdownSelectableRef.Changed.AddListener(UI_SelectCustomisationPart);
        overrideMaterialDropdownSelectableRef.Changed.AddListener(UI_SelectOverrideMaterial);
        colourInputImgRef.GetComponent<Button>()!.Press.AddListener(UI_ColourButtonPressed);
    }

    protected virtual void SetupSpecialisedCategoryItems() { }

    protected void SetArgument(string key, string value)
    {
        SkinData.additionalArgs[key] = value;
        ReportChange();
    }

    void OnColourModified(Color colour)
    {
        SkinData.tintColour = colourInputImgRef.Color = colour;
        ReportChange();
    }

    /// <summary>A skin that the rig doesn't have is removed with the first change.</summary>
    void ReportChange()
    {
        if (!customisationItemOptions.Contains(SkinData.skinName)) SkinData.skinName = None;
        editStylesPopupWindow.OnModificationsMade();
    }

    void SetupCustomisationPartsSelectable(string slot)
    {
        var model = CharacterCreatorMenu.CharacterModel;
        if (string.IsNullOrEmpty(SkinData.skinName))
            SkinData.skinName = model.GetDefaultSkinForCategory(model.CharacterRigTypeId, slot).skinName;
        var category = Enum.Parse<CustomisationSlotCategory>(slot);
        customisationItemOptions = model.GetAllAssignableSkinsForCategory(model.CharacterRigTypeId, category);
        customisationPartDropdownSelectableRef.Options = customisationItemOptions.ConvertAll(name => $"{ShortName(name)}");
        customisationPartDropdownSelectableRef.SetWithoutNotify(customisationItemOptions.IndexOf(SkinData.skinName));
    }

    void SetupOverrideMaterialSelection(CharacterCustomisationConfig.CustomisationData rules)
    {
        var usual = rules.canBeTinted ? CharacterCreatorMenu.CharacterCustomisationConfig.GetDefaultOverrideMaterial() : null;
        materialSelectionOptions = [usual?.Name ?? None, .. rules.replacementMaterials.Select(material => material.Name)];
        if (string.IsNullOrEmpty(SkinData.materialOverride)) SkinData.materialOverride = materialSelectionOptions[0];
        var choice = overrideMaterialDropdownSelectableRef;
        choice.Options = materialSelectionOptions.ConvertAll(name => name == None ? "Use Default Material" : name);
        choice.SetWithoutNotify(materialSelectionOptions.IndexOf(SkinData.materialOverride));
    }
}

public sealed class LipsStyleOptionsLayoutHandler : EditStyleOptionsLayoutHandler
{
    const string Teeth = "teeth";

    [Authored] Toggle showTeethToggleFieldRef = null!;

    public void UI_TeethToggleFieldModified() => SetArgument(Teeth, showTeethToggleFieldRef.Value ? "true" : "false");

    protected override void SetupSpecialisedCategoryItems() =>
        showTeethToggleFieldRef.SetWithoutNotify(SkinData.additionalArgs.GetValueOrDefault(Teeth) == "true");
}

public sealed class ShoesStyleOptionsLayoutHandler : EditStyleOptionsLayoutHandler
{
    const string ShoesType = "shoesType", Regular = "regular", HighHeels = "highHeels";

    [Authored] Toggle isHighHeelShoeTypeToggleFieldRef = null!;

    public void UI_HighHeelsToggleFieldModified() => SetArgument(ShoesType, isHighHeelShoeTypeToggleFieldRef.Value ? HighHeels : Regular);

    protected override void SetupSpecialisedCategoryItems()
    {
        bool isRegular = SkinData.additionalArgs.GetValueOrDefault(ShoesType, Regular) == Regular;
        SkinData.additionalArgs[ShoesType] = isRegular ? Regular : HighHeels;
        isHighHeelShoeTypeToggleFieldRef.SetWithoutNotify(!isRegular);
    }
}
