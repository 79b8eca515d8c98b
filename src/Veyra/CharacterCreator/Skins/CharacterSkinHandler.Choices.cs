using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

// Changing what is worn. Each operation writes the record at once; the figure follows with the build that it awaits.
partial class CharacterSkinHandler
{
    /// <summary>For a change of one slot: what else is empty stays so.</summary>
    static readonly SkinGenerationRules keepingGaps = new() { forceDefaultSkinGeneration = false };

    public Task LoadSkin(CancellationToken _cancellationToken = default) => LoadSkin(actorId, _cancellationToken);

    public Task LoadSkin(string _actorId, CancellationToken _cancellationToken = default) =>
        GenerateSkin(new() { forceDefaultSkinGeneration = !LoadSkinSaveData(_actorId) }, _cancellationToken);

    public Task ResetToDefaultSkins() => ResetToDefaultSkins(CharacterRigTypeId);

    public Task ResetToDefaultSkins(string _rigId)
    {
        CharacterSkinsSaveData = new(actorId, _rigId, GetDefaultSkins(_rigId), isDebugCharacter);
        return GenerateSkin();
    }

    /// <summary>The record keeps what the other rig wore, for a change back.</summary>
    public virtual Task SetCharacterRigType(string _rigId, CancellationToken _cancellationToken = default)
    {
        var record = CharacterSkinsSaveData;
        record.characterRigType = _rigId;
        if (!record.HasSetupSkinsForRig(_rigId)) record.ApplySkins(GetDefaultSkins(_rigId));
        return GenerateSkin(null, _cancellationToken);
    }

    /// <summary>Begins a new record with these skins.</summary>
    public Task SetCharacterRigType(string _rigId, IReadOnlyDictionary<string, SkinData> _skins)
    {
        CharacterSkinsSaveData = new(actorId, _rigId, isDebugCharacter);
        return SetSkinsForCategories(_skins);
    }

    public Task SetSkinsForCategories(
        IReadOnlyDictionary<string, SkinData> _skins, bool _regenerateSkin = true, CancellationToken _cancellationToken = default)
    {
        var record = CharacterSkinsSaveData;
        foreach (var (category, given) in _skins)
        {
            var skin = ForThisRig(given);
            record.SetSkinDataForPart(category, skin);
            if (IsInactiveSkinName(skin.skinName)) continue;
            if (category == nameof(CustomisationSlotCategory.Eyes))
                record.SetPartColour(nameof(CustomisationSlotCategory.Iris), skin.tintColour);
            // What outranks it has to go. What it outranks stays in the record, and is only left out of the build.
            foreach (string above in RivalsAbove(category)) record.SetSkinNameForPart(above, None);
            ShareColour(category, GetPartColour(category));
        }
        return _regenerateSkin ? GenerateSkin(null, _cancellationToken) : Task.CompletedTask;
    }

    /// <summary>Puts a skin on, or takes off what is there if it names none.</summary>
    public Task SetSkinForCategory(
        string _categoryId, SkinData _skin, Color? _overrideTintColour = null, string? _materialOverride = null,
        bool _regenerateSkin = true) =>
        IsInactiveSkinName(_skin.skinName)
            ? RemoveSkin(_categoryId, _regenerateSkin)
            : AddSkin(_categoryId, _skin, _overrideTintColour, _materialOverride, _regenerateSkin);

    public Task AddSkin(
        CustomisationSlotCategory _category, SkinData _skin, Color? _overrideTintColour = null, string? _materialOverride = null,
        bool _regenerateSkin = true) =>
        AddSkin(_category.ToString(), _skin, _overrideTintColour, _materialOverride, _regenerateSkin);

    /// <summary>Puts a skin on in place of all that it excludes. One without a name empties the slot, and always builds.</summary>
    public Task AddSkin(
        string _categoryId, SkinData _skin, Color? _overrideTintColour = null, string? _materialOverride = null,
        bool _regenerateSkin = true, CancellationToken _cancellationToken = default)
    {
        if (IsInactiveSkinName(_skin.skinName)) return RemoveSkin(_categoryId);
        var record = CharacterSkinsSaveData;
        foreach (string rival in RivalsOf(_categoryId)) record.SetSkinNameForPart(rival, None);
        record.SetSkinDataForPart(_categoryId, ForThisRig(_skin), _overrideTintColour, _materialOverride);
        return _regenerateSkin
            ? GenerateSkin(_categoryId, record.GetSkinDataForPart(_categoryId), keepingGaps, _cancellationToken)
            : Task.CompletedTask;
    }

    public Task RemoveSkin(
        CustomisationSlotCategory _category, bool _regenerateSkin = true, CancellationToken _cancellationToken = default) =>
        RemoveSkin(_category.ToString(), _regenerateSkin, _cancellationToken);

    /// <summary>Empties a slot. What it kept away comes back with its default.</summary>
    public Task RemoveSkin(string _categoryId, bool _regenerateSkin = true, CancellationToken _cancellationToken = default)
    {
        foreach (var group in CharacterCustomisationConfig.GetMutuallyExclusiveCategoriesPerExclusionSorted(_categoryId, false))
            if (group.Find(other => IsValidSkinName(DefaultFor(other.categoryId).skinName)) is { } heir) ResetToDefault(heir.categoryId);
        CharacterSkinsSaveData.SetSkinNameForPart(_categoryId, None);
        return _regenerateSkin ? GenerateSkin(_categoryId, null, keepingGaps, _cancellationToken) : Task.CompletedTask;
    }

    /// <summary>The slots that can't be worn together with this one.</summary>
    protected List<string> RivalsOf(string categoryId) =>
        CharacterCustomisationConfig.GetAllMutuallyExclusiveCategories(categoryId, false).ConvertAll(rival => rival.categoryId);

    /// <summary>The slot of what is worn in its place, as a dress is over a top.</summary>
    internal string? CoverOf(string categoryId) => RivalsAbove(categoryId).FirstOrDefault(IsWearingSkin);

    /// <summary>Those of them that outrank it.</summary>
    IEnumerable<string> RivalsAbove(string categoryId)
    {
        var ranked = CharacterCustomisationConfig.GetAllMutuallyExclusiveCategoriesSorted(categoryId, true);
        return ranked.Select(rival => rival.categoryId).TakeWhile(rival => rival != categoryId);
    }

    void ResetToDefault(string categoryId) => CharacterSkinsSaveData.SetSkinDataForPart(categoryId, DefaultFor(categoryId));

    /// <summary>A copy, which names the twin where the skin was made for the other rig.</summary>
    SkinData ForThisRig(SkinData skin)
    {
        var copy = new SkinData(skin);
        // A record that has just changed its rig is ahead of the figure, and what it can wear needs no twin.
        if (IsInactiveSkinName(copy.skinName) || IsValidSkinPath(CharacterSkinsSaveData.characterRigType, copy.skinName)) return copy;
        if (CheckForUnisexVariant(copy.skinName, out string twin)) copy.skinName = twin;
        return copy;
    }
}
