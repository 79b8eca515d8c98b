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

    public void OnCategoryButtonSelected(CustomisationCategoryButton button)
    {
        if (button == CurrentlySelectedCategoryButton)
        {
            Menu.HideStylesPanelContents();
            return;
        }
        ClearSelection();
        (CurrentlySelectedCategoryButton = button).ToggleSelectionState(true);
        Menu.ShowStylesPanelContents(button.CustomisationCategoriesForCollection);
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

    public void Initialise(CustomisationCategoriesPanel panel, CustomisationCategoryCollectionHierarchy collection)
    {
        Object.Name = "Collection: " + collection.collectionName;
        textObjRef.Text = collection.collectionName;
        foreach (var entry in collection.collectionCategoriesData)
            customisationCategoryButtonTemplate.Instantiate(Object).GetComponent<CustomisationCategoryButton>()!.Initialise(panel, entry);
    }
}

public sealed class CustomisationCategoryButton : UICharacterCustomisationComponentBase
{
    [Authored] SceneObject selectedHierarchyRef = null!;
    [Authored] Image categoryButtonIconRef = null!;

    CustomisationCategoriesPanel customisationCategoriesPanel = null!;

    [NotAuthored] public CustomisationCategoriesForCollection CustomisationCategoriesForCollection { get; private set; } = null!;

    public void Initialise(CustomisationCategoriesPanel panel, CustomisationCategoriesForCollection entry)
    {
        (customisationCategoriesPanel, CustomisationCategoriesForCollection) = (panel, entry);
        Object.Name = "Customisation: " + string.Join(", ", entry.customisationCategories);
        categoryButtonIconRef.Sprite = entry.collectionIcon;
    }

    public void ToggleSelectionState(bool on) => selectedHierarchyRef.SetActive(on);

    public void UI_CustomisationCategoryButtonClicked() => customisationCategoriesPanel.OnCategoryButtonSelected(this);
}

/// <summary>Steps through a drop-down, wrapping around.</summary>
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
