using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

// Changes what is worn. Each operation updates the record immediately; the figure follows with the build that it awaits.
partial class CharacterSkinHandler
{
    /// <summary>For changing a single slot: other empty slots stay empty.</summary>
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

    /// <summary>The record keeps what the other rig wore, in case of a change back.</summary>
    public virtual Task SetCharacterRigType(string rigId, CancellationToken cancellationToken = default)
    {
        var record = CharacterSkinsSaveData;
        record.characterRigType = rigId;
        if (!record.HasSetupSkinsForRig(rigId)) record.ApplySkins(GetDefaultSkins(rigId));
        return GenerateSkin(null, cancellationToken);
    }

    /// <summary>Starts a new record with these skins.</summary>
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
            // Slots that outrank it must be emptied. Those that it outranks stay in the record, and are only left out of the build.
            foreach (string above in RivalsAbove(category)) record.SetSkinNameForPart(above, None);
            ShareColour(category, GetPartColour(category));
        }
        return regenerateSkin ? GenerateSkin(null, cancellationToken) : Task.CompletedTask;
    }

    /// <summary>Puts on a skin, or empties the slot if the skin has no name.</summary>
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

    /// <summary>Puts on a skin, and takes off whatever it excludes. One without a name empties the slot, and always rebuilds.</summary>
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

    /// <summary>Empties a slot. A slot that it excluded gets its default back.</summary>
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

    /// <summary>The slot worn in its place, such as a dress in place of a top.</summary>
    internal string? CoverOf(string categoryId) => RivalsAbove(categoryId).FirstOrDefault(IsWearingSkin);

    /// <summary>The mutually exclusive slots that outrank this one.</summary>
    IEnumerable<string> RivalsAbove(string categoryId)
    {
        var ranked = CharacterCustomisationConfig.GetAllMutuallyExclusiveCategoriesSorted(categoryId, true);
        return ranked.Select(rival => rival.categoryId).TakeWhile(rival => rival != categoryId);
    }

    void ResetToDefault(string categoryId) => CharacterSkinsSaveData.SetSkinDataForPart(categoryId, DefaultFor(categoryId));

    /// <summary>A copy, which names the skin's twin if the skin was made for the other rig.</summary>
    SkinData ForThisRig(SkinData skin)
    {
        var copy = new SkinData(skin);
        // A record that has just changed its rig is ahead of the figure, and skins that its rig can wear need no twin.
        if (IsInactiveSkinName(copy.skinName) || IsValidSkinPath(CharacterSkinsSaveData.characterRigType, copy.skinName)) return copy;
        if (CheckForUnisexVariant(copy.skinName, out string twin)) copy.skinName = twin;
        return copy;
    }
}
