using Larkspur.Utilities;

namespace Veyra.CharacterCreator;

/// <summary>How the authoring tool groups and shows the slots.</summary>
public sealed class CharacterCreatorConfig : SettingsAsset
{
    /// <summary>One button, and the slots that it opens.</summary>
    public sealed class CustomisationCategoriesForCollection
    {
        public Sprite? collectionIcon;
        public string[] customisationCategories = [nameof(CustomisationSlotCategory.Body)];

        public string CollectionID => "Collection: " + string.Join(", ", customisationCategories);

        /// <summary>Excludes names that aren't slots.</summary>
        public List<CustomisationSlotCategory> CustomisationCategories =>
            [.. customisationCategories.Where(CharacterCustomisationConsts.AllSlotCategoryIds.Contains).Select(Parse)];

        static CustomisationSlotCategory Parse(string name) => Enum.Parse<CustomisationSlotCategory>(name);
    }

    /// <summary>Buttons under one heading.</summary>
    public sealed class CustomisationCategoryCollectionHierarchy
    {
        public string collectionName = "Collection";
        public CustomisationCategoriesForCollection[] collectionCategoriesData = [new()];
    }

    public CustomisationCategoryCollectionHierarchy[] customisationCollections = [new()];

    /// <summary>Groups of slots that one style dresses together.</summary>
    public CharacterCustomisationConfig.CustomisationCategoriesArray[] creatorToolLinkedCustomisationItems = [];
    public SceneObject defaultEditStylesOptionsHandlerTemplate = null!;

    /// <summary>By slot category id.</summary>
    public SerialisableDictionary<string, SceneObject> specialisedEditStylesOptionsLayoutHandlerTemplateDict = [];

    /// <summary>By slot category id, for slots that don't use their button's icon.</summary>
    public SerialisableDictionary<string, Sprite> customisationCategoriesIconsDict = [];

    public CustomisationCategoryCollectionHierarchy[] GetCustomisationCollections() => customisationCollections;

    public List<string> GetCreatorToolLinkedCategories(string categoryId) =>
        [.. creatorToolLinkedCustomisationItems.SelectMany(group => group.GetLinkedCategories(categoryId, false))
            .Select(linked => linked.categoryId)];

    public SceneObject GetEditStylesPopupStyleLayoutHandler(string categoryId) =>
        specialisedEditStylesOptionsLayoutHandlerTemplateDict.GetValueOrDefault(categoryId) ?? defaultEditStylesOptionsHandlerTemplate;

    public Sprite? GetGenericIconForCategory(string categoryId) =>
        customisationCategoriesIconsDict.GetValueOrDefault(categoryId)
        ?? customisationCollections.SelectMany(collection => collection.collectionCategoriesData)
            .FirstOrDefault(button => button.customisationCategories.Contains(categoryId))?.collectionIcon;
}
