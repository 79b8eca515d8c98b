using Larkspur.GameFramework;
using static Veyra.CharacterCreator.CharacterCreatorGameSpecificConsts.StylesInfo;
using static Veyra.CharacterCreator.CharacterCustomisationConfig;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

// Dressing in the wardrobe's styles: defaults, random choices and previews. None of it is saved.
partial class VeyraCharacterSkinHandler
{
    public enum RandomisationConstraints { None, FTUEItemsOnly }

    static CharacterCustomisationService Styles => Service.Get<CharacterCustomisationService>();

    /// <summary>The first style of the slot that the player owns, in the slot's first swatch.</summary>
    public override SkinData GetDefaultSkinForCategory(string rigId, string categoryId)
    {
        var rules = CharacterCustomisationConfig.GetCustomisationData(categoryId);
        if (!allowDefaultSkin || !rules.NeedsDefault) return new();
        var style = Styles.GetCategoryStyleData(rigId, categoryId).Find(offered => offered.IsOwned());
        var skin = style is null ? base.GetDefaultSkinForCategory(rigId, categoryId) : new(style.StyleInfo.styleSkinValues[categoryId]);
        var swatches = Styles.StylesOf(rigId);
        // The iris has no styles, but holds the colour of the eyes.
        string colouredBy = categoryId == nameof(CustomisationSlotCategory.Iris) ? nameof(CustomisationSlotCategory.Eyes) : categoryId;
        if (rules.canBeTinted && ColoursOf(swatches, colouredBy) is [var colour, ..]) skin.tintColour = new(colour.colourValue);
        if (MaterialsOf(swatches, categoryId) is [var material, ..]) skin.materialOverride = material.materialName;
        return skin;
    }

    /// <summary>The styles that the wardrobe shows in a collection, by slot, in the order of its tabs.</summary>
    public static Dictionary<string, List<StyleData>> GetApplicableStyles(
        string rigId, StyleCollectionType collection, RandomisationConstraints constraints) =>
        CategoryIdsOf(collection).ToDictionary(category => category, category => Styles.GetCategoryStyleData(rigId, category)
            .FindAll(style => constraints == RandomisationConstraints.None || style.StyleInfo.showStyleInFTUE));

    public Task RandomiseAllStyles(RandomisationConstraints constraints) => Randomise(AllStyleSectionTypes, constraints);

    /// <summary>Puts on a random owned style in each slot of a collection, in random swatches.</summary>
    public Task RandomiseStyle(StyleCollectionType collection, RandomisationConstraints constraints) =>
        Randomise([collection], constraints);

    /// <summary>Copies of the contents of all slots.</summary>
    public Dictionary<string, SkinData> CreateRestorePointForCurrentSkinChoices() =>
        AllSlotCategoryIds.ToDictionary(
            category => category, category => new SkinData(CharacterSkinsSaveData.GetSkinDataForPart(category)));

    public Task RestoreSkinsViaRestorePoint(IReadOnlyDictionary<string, SkinData> skins)
    {
        // All at once, not one after another: a bag would give way to the shoulder bag that it had displaced.
        CharacterSkinsSaveData.ApplySkins(skins);
        return GenerateSkin();
    }

    public Task ShowPreviewStyle(IEnumerable<string> styleIds, CancellationToken cancellationToken = default) =>
        ShowPreviewStyle(null, styleIds, cancellationToken);

    /// <summary>Tries styles on. Clothes come in their own colours; skin, hair, eyes and lips keep theirs.</summary>
    /// <param name="formerSkins">A restore point to start from, so that a preview doesn't build on the last one.</param>
    public Task ShowPreviewStyle(
        IReadOnlyDictionary<string, SkinData>? formerSkins, IEnumerable<string> styleIds, CancellationToken cancellationToken = default)
    {
        if (formerSkins != null) CharacterSkinsSaveData.ApplySkins(formerSkins);
        var skins = new Dictionary<string, SkinData>();
        foreach (string id in styleIds)
        {
            if (!Styles.GetStyleInfoFromStyleId(id, out _, out var style))
            {
                EngineLog.Error($"Style [{id}] was not found in the Styles Data. Possibly been removed?");
                return Task.CompletedTask;
            }
            foreach (var (category, skin) in style.styleSkinValues) skins[category] = AsWorn(category, skin);
        }
        return SetSkinsForCategories(skins, true, cancellationToken);
    }

    /// <summary>A copy of a style's skin, in the current colour and material if its slot keeps those.</summary>
    public SkinData AsWorn(string categoryId, SkinData skin) =>
        CharacterCustomisationConfig.GetCustomisationData(categoryId).saveColourValuePerStyle
            ? new(skin)
            : new(skin) { tintColour = GetPartColour(categoryId), materialOverride = GetPartMaterialName(categoryId) };

    public async Task ShowEmptyPreviewStyle(IEnumerable<string> categoryIds)
    {
        foreach (string category in categoryIds) await RemoveSkin(category, regenerateSkin: false);
        await GenerateSkin();
    }

    /// <summary>The addresses of the pictures that styles need on this figure, without duplicates. Unknown styles need none.</summary>
    public List<string> GetRequiredTextureIds(IEnumerable<string> styleIds)
    {
        var styles = styleIds.Select(id => Styles.GetStyleInfoFromStyleId(id, out _, out var style) ? style : new());
        var names = styles.SelectMany(style => style.styleSkinValues.Values).Select(skin => skin.skinName).Where(IsValidSkinName);
        return [.. names.SelectMany(name => WearableSkin(name).Pictures).Distinct()];
    }

    Skin WearableSkin(string name) =>
        SkeletonData!.FindSkin(CanAssignSkinForCurrentRig(name) || !CheckForUnisexVariant(name, out string twin) ? name : twin)
        ?? throw new InvalidOperationException($"Could not find skin on skeleton with name: {name}");

    Task Randomise(IEnumerable<StyleCollectionType> collections, RandomisationConstraints constraints)
    {
        static T Any<T>(IReadOnlyList<T> choices) => choices[Chance.Range(0, choices.Count)];
        var (picked, settled, swatches) = (new Dictionary<string, SkinData>(), new HashSet<string>(), Styles.StylesOf(CharacterRigTypeId));
        var offered = collections.SelectMany(collection => GetApplicableStyles(CharacterRigTypeId, collection, constraints));
        foreach (var (category, styles) in offered)
        {
            if (settled.Contains(category) || styles.FindAll(style => style.IsOwned()) is not { Count: > 0 } owned) continue;
            settled.UnionWith(RivalsOf(category));
            foreach (var (slot, skin) in Any(owned).StyleInfo.styleSkinValues)
            {
                var copy = picked[slot] = new(skin);
                if (ColoursOf(swatches, slot) is { Count: > 0 } colours) copy.tintColour = new(Any(colours).colourValue);
                if (MaterialsOf(swatches, slot) is { Count: > 0 } materials) copy.materialOverride = Any(materials).materialName;
            }
        }
        return SetSkinsForCategories(picked);
    }

    IReadOnlyList<ColourPreset> ColoursOf(StylesSaveDataClass swatches, string categoryId) =>
        Uses(categoryId, SwatchesType.UseColourSwatches) ? swatches.ColoursOf(categoryId) : [];

    IReadOnlyList<MaterialPreset> MaterialsOf(StylesSaveDataClass swatches, string categoryId) =>
        Uses(categoryId, SwatchesType.UseMaterialSwatches) ? swatches.MaterialsOf(categoryId) : [];

    bool Uses(string categoryId, SwatchesType type) =>
        CharacterCustomisationConfig.GetCustomisationData(categoryId).swatchesType.HasFlag(type);
}
