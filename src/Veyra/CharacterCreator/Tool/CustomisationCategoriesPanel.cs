using static Veyra.CharacterCreator.CharacterCreatorConfig;

namespace Veyra.CharacterCreator;

/// <summary>The buttons that open the styles of some slots. A second press closes them.</summary>
public sealed class CustomisationCategoriesPanel : UICharacterCustomisationComponentBase
{
    [Authored] SceneObject customisationCollectionParentObj = null!, customisationCollectionHierarchyTemplate = null!;

    [NotAuthored] public CustomisationCategoryButton? CurrentlySelectedCategoryButton { get; private set; }

    public void Initialise()
    {
        foreach (var collection in CharacterCreatorMenu.CharacterCreatorConfig.GetCustomisationCollections())
        {
            var group = customisationCollectionHierarchyTemplate.Instantiate(customisationCollectionParentObj);
            group.GetComponent<CustomisationCategoryHierarchy>()!.Initialise(this, collection);
        }
    }

    public void OnCategoryButtonSelected(CustomisationCategoryButton _button)
    {
        if (_button == CurrentlySelectedCategoryButton)
        {
            Menu.HideStylesPanelContents();
            return;
        }
        ClearSelection();
        (CurrentlySelectedCategoryButton = _button).ToggleSelectionState(true);
        Menu.ShowStylesPanelContents(_button.CustomisationCategoriesForCollection);
    }

    public void ClearSelection()
    {
        CurrentlySelectedCategoryButton?.ToggleSelectionState(false);
        CurrentlySelectedCategoryButton = null;
    }
}

/// <summary>A heading with its buttons.</summary>
public sealed class CustomisationCategoryHierarchy : UICharacterCustomisationComponentBase
{
    [Authored] Label textObjRef = null!;
    [Authored] SceneObject customisationCategoryButtonTemplate = null!;

    public void Initialise(CustomisationCategoriesPanel _panel, CustomisationCategoryCollectionHierarchy _collection)
    {
        Object.Name = "Collection: " + _collection.collectionName;
        textObjRef.Text = _collection.collectionName;
        foreach (var entry in _collection.collectionCategoriesData)
            customisationCategoryButtonTemplate.Instantiate(Object).GetComponent<CustomisationCategoryButton>()!.Initialise(_panel, entry);
    }
}

public sealed class CustomisationCategoryButton : UICharacterCustomisationComponentBase
{
    [Authored] SceneObject selectedHierarchyRef = null!;
    [Authored] Image categoryButtonIconRef = null!;

    CustomisationCategoriesPanel customisationCategoriesPanel = null!;

    [NotAuthored] public CustomisationCategoriesForCollection CustomisationCategoriesForCollection { get; private set; } = null!;

    public void Initialise(CustomisationCategoriesPanel _panel, CustomisationCategoriesForCollection _entry)
    {
        (customisationCategoriesPanel, CustomisationCategoriesForCollection) = (_panel, _entry);
        Object.Name = "Customisation: " + string.Join(", ", _entry.customisationCategories);
        categoryButtonIconRef.Sprite = _entry.collectionIcon;
    }

    public void ToggleSelectionState(bool _on) => selectedHierarchyRef.SetActive(_on);

    public void UI_CustomisationCategoryButtonClicked() => customisationCategoriesPanel.OnCategoryButtonSelected(this);
}

/// <summary>Steps through a drop-down, and round again.</summary>
public sealed class UIDropdownArrowButton : Component
{
    public enum ArrowType { PreviousOption, NextOption }

    [Authored] Dropdown dropdownSelectionRef = null!;
    [Authored] ArrowType arrowType;

    public void UI_OnEdgeArrowPressed()
    {
        int count = dropdownSelectionRef.Options.Count, step = arrowType == ArrowType.NextOption ? 1 : count - 1;
        if (count > 1) dropdownSelectionRef.Value = (dropdownSelectionRef.Value + step) % count;
    }
}
