using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

// Changing what is worn. Each operation writes the record at once; the figure follows with the build that it awaits.
partial class CharacterSkinHandler
{
    /// <summary>For a change of one slot: what else is empty stays so.</summary>
    static readonly SkinGenerationRules keepingGaps = new() { forceDefaultSkinGeneration = false };

    public Task LoadSkin(CancellationToken cancellationToken = default) => LoadSkin(actorId, cancellationToken);

    public Task LoadSkin(string actorId, CancellationToken cancellationToken = default) =>
        GenerateSkin(new() { forceDefaultSkinGeneration = !LoadSkinSaveData(actorId) }, cancellationToken);

    public Task ResetToDefaultSkins() => ResetToDefaultSkins(CharacterRigTypeId);

    public Task ResetToDefaultSkins(string rigId)
    {
        CharacterSkinsSaveData = new(actorId, rigId, GetDefaultSkins(rigId), isDebugCharacter);
        return GenerateSkin();
    }

    /// <summary>The record keeps what the other rig wore, for a change back.</summary>
    public virtual Task SetCharacterRigType(string rigId, CancellationToken cancellationToken = default)
    {
        var record = CharacterSkinsSaveData;
        record.characterRigType = rigId;
        if (!record.HasSetupSkinsForRig(rigId)) record.ApplySkins(GetDefaultSkins(rigId));
        return GenerateSkin(null, cancellationToken);
    }

    /// <summary>Begins a new record with these skins.</summary>
    public Task SetCharacterRigType(string rigId, IReadOnlyDictionary<string, SkinData> skins)
    {
        CharacterSkinsSaveData = new(actorId, rigId, isDebugCharacter);
        return SetSkinsForCategories(skins);
    }

    public Task SetSkinsForCategories(
        IReadOnlyDictionary<string, SkinData> skins, bool regenerateSkin = true, CancellationToken cancellationToken = default)
    {
        var record = CharacterSkinsSaveData;
        foreach (var (category, given) in skins)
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
        return regenerateSkin ? GenerateSkin(null, cancellationToken) : Task.CompletedTask;
    }

    /// <summary>Puts a skin on, or takes off what is there if it names none.</summary>
    public Task SetSkinForCategory(
        string categoryId, SkinData skin, Color? overrideTintColour = null, string? materialOverride = null,
        bool regenerateSkin = true) =>
        IsInactiveSkinName(skin.skinName)
            ? RemoveSkin(categoryId, regenerateSkin)
            : AddSkin(categoryId, skin, overrideTintColour, materialOverride, regenerateSkin);

    public Task AddSkin(
        CustomisationSlotCategory category, SkinData skin, Color? overrideTintColour = null, string? materialOverride = null,
        bool regenerateSkin = true) =>
        AddSkin(category.ToString(), skin, overrideTintColour, materialOverride, regenerateSkin);

    /// <summary>Puts a skin on in place of all that it excludes. One without a name empties the slot, and always builds.</summary>
    public Task AddSkin(
        string categoryId, SkinData skin, Color? overrideTintColour = null, string? materialOverride = null,
        bool regenerateSkin = true, CancellationToken cancellationToken = default)
    {
        if (IsInactiveSkinName(skin.skinName)) return RemoveSkin(categoryId);
        var record = CharacterSkinsSaveData;
        foreach (string rival in RivalsOf(categoryId)) record.SetSkinNameForPart(rival, None);
        record.SetSkinDataForPart(categoryId, ForThisRig(skin), overrideTintColour, materialOverride);
        return regenerateSkin
            ? GenerateSkin(categoryId, record.GetSkinDataForPart(categoryId), keepingGaps, cancellationToken)
            : Task.CompletedTask;
    }

    public Task RemoveSkin(
        CustomisationSlotCategory category, bool regenerateSkin = true, CancellationToken cancellationToken = default) =>
        RemoveSkin(category.ToString(), regenerateSkin, cancellationToken);

    /// <summary>Empties a slot. What it kept away comes back with its default.</summary>
    public Task RemoveSkin(string categoryId, bool regenerateSkin = true, CancellationToken cancellationToken = default)
    {
        foreach (var group in CharacterCustomisationConfig.GetMutuallyExclusiveCategoriesPerExclusionSorted(categoryId, false))
            if (group.Find(other => IsValidSkinName(DefaultFor(other.categoryId).skinName)) is { } heir) ResetToDefault(heir.categoryId);
        CharacterSkinsSaveData.SetSkinNameForPart(categoryId, None);
        return regenerateSkin ? GenerateSkin(categoryId, null, keepingGaps, cancellationToken) : Task.CompletedTask;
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
