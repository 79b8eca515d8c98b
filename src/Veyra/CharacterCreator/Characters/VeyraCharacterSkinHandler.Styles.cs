using Larkspur.GameFramework;
using static Veyra.CharacterCreator.CharacterCreatorGameSpecificConsts.StylesInfo;
using static Veyra.CharacterCreator.CharacterCustomisationConfig;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

// Dressing by the wardrobe's styles: defaults, chance and trying on. None of it is saved.
partial class VeyraCharacterSkinHandler
{
    public enum RandomisationConstraints { None, FTUEItemsOnly }

    static CharacterCustomisationService Styles => Service.Get<CharacterCustomisationService>();

    /// <summary>The first style of the slot that the player owns, in the slot's first swatch.</summary>
    public override SkinData GetDefaultSkinForCategory(string _rigId, string _categoryId)
    {
        var rules = CharacterCustomisationConfig.GetCustomisationData(_categoryId);
        if (!allowDefaultSkin || !rules.NeedsDefault) return new();
        var style = Styles.GetCategoryStyleData(_rigId, _categoryId).Find(offered => offered.IsOwned());
        var skin = style is null ? base.GetDefaultSkinForCategory(_rigId, _categoryId) : new(style.StyleInfo.styleSkinValues[_categoryId]);
        var swatches = Styles.StylesOf(_rigId);
        // The iris has no styles, but holds the colour of the eyes.
        string colouredBy = _categoryId == nameof(CustomisationSlotCategory.Iris) ? nameof(CustomisationSlotCategory.Eyes) : _categoryId;
        if (rules.canBeTinted && ColoursOf(swatches, colouredBy) is [var colour, ..]) skin.tintColour = new(colour.colourValue);
        if (MaterialsOf(swatches, _categoryId) is [var material, ..]) skin.materialOverride = material.materialName;
        return skin;
    }

    /// <summary>The styles that the wardrobe shows in a collection, by slot, in the order of its tabs.</summary>
    public static Dictionary<string, List<StyleData>> GetApplicableStyles(
        string _rigId, StyleCollectionType _collection, RandomisationConstraints _constraints) =>
        CategoryIdsOf(_collection).ToDictionary(category => category, category => Styles.GetCategoryStyleData(_rigId, category)
            .FindAll(style => _constraints == RandomisationConstraints.None || style.StyleInfo.showStyleInFTUE));

    public Task RandomiseAllStyles(RandomisationConstraints _constraints) => Randomise(AllStyleSectionTypes, _constraints);

    /// <summary>Wears any owned style in each slot of a collection, in any of its swatches.</summary>
    public Task RandomiseStyle(StyleCollectionType _collection, RandomisationConstraints _constraints) =>
        Randomise([_collection], _constraints);

    /// <summary>Copies of what all slots hold.</summary>
    public Dictionary<string, SkinData> CreateRestorePointForCurrentSkinChoices() =>
        AllSlotCategoryIds.ToDictionary(
            category => category, category => new SkinData(CharacterSkinsSaveData.GetSkinDataForPart(category)));

    public Task RestoreSkinsViaRestorePoint(IReadOnlyDictionary<string, SkinData> _skins)
    {
        // As they were, and not one after another: a bag would give way to the shoulder bag that it had kept off.
        CharacterSkinsSaveData.ApplySkins(_skins);
        return GenerateSkin();
    }

    public Task ShowPreviewStyle(IEnumerable<string> _styleIds, CancellationToken _cancellationToken = default) =>
        ShowPreviewStyle(null, _styleIds, _cancellationToken);

    /// <summary>Tries styles on. Clothes come in their own colours; skin, hair, eyes and lips keep theirs.</summary>
    /// <param name="_formerSkins">A restore point to begin from, so that one try doesn't build on the last.</param>
    public Task ShowPreviewStyle(
        IReadOnlyDictionary<string, SkinData>? _formerSkins, IEnumerable<string> _styleIds, CancellationToken _cancellationToken = default)
    {
        if (_formerSkins != null) CharacterSkinsSaveData.ApplySkins(_formerSkins);
        var skins = new Dictionary<string, SkinData>();
        foreach (string id in _styleIds)
        {
            if (!Styles.GetStyleInfoFromStyleId(id, out _, out var style))
            {
                EngineLog.Error($"Style [{id}] was not found in the Styles Data. Possibly been removed?");
                return Task.CompletedTask;
            }
            foreach (var (category, skin) in style.styleSkinValues) skins[category] = AsWorn(category, skin);
        }
        return SetSkinsForCategories(skins, true, _cancellationToken);
    }

    /// <summary>A copy of a style's skin, in the present colour and material if its slot keeps those.</summary>
    public SkinData AsWorn(string _categoryId, SkinData _skin) =>
        CharacterCustomisationConfig.GetCustomisationData(_categoryId).saveColourValuePerStyle
            ? new(_skin)
            : new(_skin) { tintColour = GetPartColour(_categoryId), materialOverride = GetPartMaterialName(_categoryId) };

    public async Task ShowEmptyPreviewStyle(IEnumerable<string> _categoryIds)
    {
        foreach (string category in _categoryIds) await RemoveSkin(category, _regenerateSkin: false);
        await GenerateSkin();
    }

    /// <summary>The addresses of the pictures that styles need on this figure, each once. Unknown styles need none.</summary>
    public List<string> GetRequiredTextureIds(IEnumerable<string> _styleIds)
    {
        var styles = _styleIds.Select(id => Styles.GetStyleInfoFromStyleId(id, out _, out var style) ? style : new());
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
