using Larkspur.Utilities;
using static Veyra.CharacterCreator.CharacterCustomisationConfig.CustomisationCategoriesArray;

namespace Veyra.CharacterCreator;

/// <summary>The rules for dressing: the rigs, what each slot can hold, and which slots share a colour or exclude each other.</summary>
public sealed class CharacterCustomisationConfig : SettingsAsset
{
    public enum SkinCustomisationType
    {
        StandaloneSkin = 1,

        /// <summary>Only comes with another slot's skin.</summary>
        CompanionSkin = 2,
    }

    [Flags]
    public enum SwatchesType { NotAplicable = 0, UseColourSwatches = 1, UseMaterialSwatches = 2 }

    public sealed class CharacterRigData
    {
        /// <summary>The prefix of the rig's animation names.</summary>
        public string animationPathIdentifier = "";
        public SkeletonData? skeletonDataAsset;
    }

    /// <summary>The rules of one slot.</summary>
    public sealed class CustomisationData
    {
        /// <summary>By rig id: the folder that the names of the slot's skins start with.</summary>
        public SerialisableDictionary<string, string> pathIdentifiers = [];
        public string shorthandName = "";
        public Material[] replacementMaterials = [], assignableSwatchMaterials = [];
        public SkinCustomisationType skinCustomisationType = SkinCustomisationType.StandaloneSkin;
        public bool shouldAssignDefaultCustomisationItem, canBeRemoved;
        public bool canBeTinted = true;

        /// <summary>If true, a style brings its own colour; otherwise the slot keeps its current one.</summary>
        public bool saveColourValuePerStyle = true;
        public SwatchesType swatchesType = SwatchesType.UseColourSwatches;

        /// <summary>Whether the slot is filled when nothing is chosen for it.</summary>
        public bool NeedsDefault => !canBeRemoved || shouldAssignDefaultCustomisationItem;

        /// <summary>The folder with its "/"; empty if the slot has no skins for this rig.</summary>
        public string GetPathIdentifier(string rigId) =>
            !pathIdentifiers.TryGetValue(rigId, out string? folder) ? "" : folder.EndsWith('/') ? folder : folder + "/";
    }

    /// <summary>A group of slots.</summary>
    public sealed class CustomisationCategoriesArray
    {
        public sealed class CategoryData
        {
            public string categoryId = "";

            /// <summary>Of slots that exclude each other, the one with the highest priority is worn.</summary>
            public int priority = -1;
        }

        public CategoryData[] customisationCategories = [new() { categoryId = nameof(CustomisationSlotCategory.Body) }];

        public bool IncludesCategory(string? categoryId) =>
            !string.IsNullOrEmpty(categoryId) && customisationCategories.Any(entry => entry.categoryId == categoryId);

        public List<CategoryData> GetLinkedCategories(string? origin, bool includeSelf) =>
            IncludesCategory(origin)
                ? [.. customisationCategories.Where(entry => includeSelf || entry.categoryId != origin).Distinct()]
                : [];
    }

    /// <summary>Seconds in which one pose blends into the next.</summary>
    public float animationBlendTime = 0.05f;
    public Material? defaultReplacementMaterial;
    public SerialisableDictionary<string, CharacterRigData> rigDataInfoDictionary = [];
    public SerialisableDictionary<string, CustomisationData> customisationDictionary = [];
    public CustomisationCategoriesArray[] colourLinkedCustomisationItems = [], mutuallyExclusiveCustomisationItems = [];

    public float GetAnimationBlendTime() => animationBlendTime;

    public Material? GetDefaultOverrideMaterial() => defaultReplacementMaterial;

    public CharacterRigData GetRigDataInfo(CharacterRigType rig) => GetRigDataInfo(rig.ToString());

    public CharacterRigData GetRigDataInfo(string rigId) => rigDataInfoDictionary.GetValueOrDefault(rigId) ?? new();

    public CustomisationData GetCustomisationData(CustomisationSlotCategory category) => GetCustomisationData(category.ToString());

    public CustomisationData GetCustomisationData(string categoryId) => customisationDictionary.GetValueOrDefault(categoryId) ?? new();

    public List<CategoryData> GetColourLinkedCategories(CustomisationSlotCategory category) =>
        GetColourLinkedCategories(category.ToString(), false);

    public List<CategoryData> GetColourLinkedCategories(string categoryId, bool includeSelf) =>
        [.. colourLinkedCustomisationItems.SelectMany(group => group.GetLinkedCategories(categoryId, includeSelf))];

    public List<CategoryData> GetAllMutuallyExclusiveCategories(CustomisationSlotCategory category) =>
        GetAllMutuallyExclusiveCategories(category.ToString(), false);

    public List<CategoryData> GetAllMutuallyExclusiveCategories(string? categoryId, bool includeSelf) =>
        [.. Exclusions(categoryId, includeSelf).SelectMany(group => group).DistinctBy(entry => entry.categoryId)];

    public List<CategoryData> GetAllMutuallyExclusiveCategoriesSorted(string categoryId, bool includeSelf)
    {
        var all = GetAllMutuallyExclusiveCategories(categoryId, includeSelf);
        SortCategoriesListByPriority(all);
        return all;
    }

    /// <summary>One list for each group in which the slot has a partner.</summary>
    public List<List<CategoryData>> GetMutuallyExclusiveCategoriesPerExclusion(string categoryId, bool includeSelf) =>
        [.. Exclusions(categoryId, includeSelf).Where(group => group.Count >= (includeSelf ? 2 : 1))];

    public List<List<CategoryData>> GetMutuallyExclusiveCategoriesPerExclusionSorted(string categoryId, bool includeSelf)
    {
        var groups = GetMutuallyExclusiveCategoriesPerExclusion(categoryId, includeSelf);
        groups.ForEach(SortCategoriesListByPriority);
        return groups;
    }

    /// <summary>Highest priority first.</summary>
    public static void SortCategoriesListByPriority(List<CategoryData> categories) =>
        categories.Sort((left, right) => right.priority.CompareTo(left.priority));

    IEnumerable<List<CategoryData>> Exclusions(string? categoryId, bool includeSelf) =>
        mutuallyExclusiveCustomisationItems.Select(group => group.GetLinkedCategories(categoryId, includeSelf));
}
