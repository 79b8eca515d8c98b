using Larkspur.Utilities;
using Veyra.Core;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

// Builds the skeleton's skin from the record.
partial class CharacterSkinHandler
{
    public sealed record SkinGenerationRules
    {
        /// <summary>Slots that are empty, or contain something that the rig can't wear, get their default.</summary>
        public bool forceDefaultSkinGeneration = true;

        /// <summary>Skins are checked, and add-ons choose what goes with them. Otherwise skins are worn as they are.</summary>
        public bool companionSkinsCannotExistWithoutMainSkin = true;
    }

    /// <summary>An add-on on the character that chooses the skins of some slots.</summary>
    public abstract class SpecialisedCharacterSkinHandler : BaseBehaviour
    {
        public abstract IReadOnlyList<string> SpecialisedCategories { get; }

        /// <summary>The skins to wear instead of the slot's, by slot; null to wear the skin as it is.</summary>
        /// <param name="queued">All skins chosen for this build.</param>
        public abstract Dictionary<string, SkinData>? HandleSkinAttachmentsAssignment(
            string categoryId, CharacterSkinHandler character, SkinData skin, IReadOnlyDictionary<string, SkinData> queued);
    }

    readonly MainThreadLock generateSkinLock = new();

    /// <summary>Copies of the last build's choices, and whether it checked them; null forces a rebuild.</summary>
    (Dictionary<string, SkinData> Skins, bool WereChecked)? currentlyAppliedSkins;

    /// <summary>The skins on the skeleton, by slot, including those from add-ons.</summary>
    Dictionary<string, Skin> wornSkins = [];
    Skin? currentSkin;
    List<SpecialisedCharacterSkinHandler>? specialisedSkinHandlers;

    /// <summary>While true, new animations wait for the end of the build.</summary>
    public bool IsGeneratingSkin { get; private set; }

    public Task GenerateSkin(SkinGenerationRules? rules = null, CancellationToken cancellationToken = default) =>
        GenerateSkin("", null, rules, cancellationToken);

    /// <summary>Builds after a change to one slot, which is emptied if there is no skin. Builds run one after another.</summary>
    public async Task GenerateSkin(
        string categoryId, SkinData? skin, SkinGenerationRules? given, CancellationToken cancellationToken = default)
    {
        using var turn = await generateSkinLock.Lock("Generate Character Skin");
        if (IsDestroyed) return;
        if (!IsInitialised)
        {
            EngineLog.Warning("GenerateSkin was invoked before CharacterSkinHandler was initialised");
            return;
        }
        var rules = given ?? new();
        if (CharacterRigTypeId != CharacterSkinsSaveData.characterRigType) LoadRig(CharacterSkinsSaveData.characterRigType);
        var (chosen, excluded) = GenerateSkinStep01_ReplaceCategory(categoryId, skin);
        GenerateSkinStep02_AssignAllCustomisationCategories(categoryId, rules, chosen, excluded);
        if (!GenerateSkinStep03_DoNewSkinsMatchOldSkins(chosen, rules))
        {
            IsGeneratingSkin = true;
            try { await GenerateSkinStep04_AssignSkinEntriesToSkeleton(chosen, rules, cancellationToken); }
            finally { IsGeneratingSkin = false; }
            if (IsDestroyed) return;
            PlayAllAssignedAnimations(false);
        }
        Tint();
    }

    /// <summary>Waits until the character has been built and no build is running.</summary>
    public Task WaitSkinGenerationComplete(CancellationToken cancellationToken = default) =>
        Wait.Until(() => currentSkin != null && !generateSkinLock.LockActive, cancellationToken).AsTask();

    /// <summary>Frees the figure's pixels. It is rebuilt when it is next dressed.</summary>
    public void UnloadAllTextures()
    {
        currentlyAppliedSkins = null;
        if (!IsDestroyed) MeshRenderer.ReleaseLayers();
    }

    /// <summary>Loads the pictures of skins in advance, so that putting them on takes no time.</summary>
    public Task LoadRequiredTextures(IEnumerable<string> textureIds, CancellationToken cancellationToken = default)
    {
        var (data, addresses) = (SkeletonData!, textureIds.ToList());
        var loading = AsyncCall.TryAllowRetry(
            () => data.LoadPicturesAsync(addresses),
            FailureTexts.DownloadFailedTitle, FailureTexts.DownloadFailedBody, AsyncCall.LoadingScreenType.None);
        // Other characters use the same pictures, so cancelling the wait doesn't stop the loading.
        return loading.WaitAsync(cancellationToken);
    }

    /// <summary>Replaces a skin that the rig doesn't have with the slot's default, and logs an error.</summary>
    public bool ValidateSkinEntry(string categoryId, SkinData? skin, out SkinData valid)
    {
        bool isValid = CanAssignSkinForCurrentRig(skin?.skinName);
        valid = isValid ? skin! : DefaultFor(categoryId);
        if (isValid) return true;
        string fault = skin is null ? "null Skin Data" : $"an invalid Skin Path [{skin.skinName}]";
        EngineLog.Error($"Skin for Customisation Slot [{categoryId}] passed in {fault}. "
            + $"Defaulting to the default skin for this Category [{valid.skinName}]");
        return false;
    }

    public SpecialisedCharacterSkinHandler? GetSpecialisedSkinHandlerForCategory(string categoryId) =>
        (specialisedSkinHandlers ??= GetComponentsInChildren<SpecialisedCharacterSkinHandler>(includeInactive: true))
        .Find(addOn => addOn.SpecialisedCategories.Contains(categoryId));

    void LoadRig(string rigId)
    {
        var before = SkeletonAnimation.Skeleton!;
        SkeletonAnimation.SkeletonData = GetCachedSkeletonDataAsset(rigId);
        (SkeletonAnimation.Skeleton!.ScaleX, SkeletonAnimation.Skeleton.ScaleY) = (before.ScaleX, before.ScaleY);
        CharacterRigTypeId = rigId;
        UnloadAllTextures();
        animationsToPlayForCategory.Clear();
    }

    /// <summary>What the change itself determines: the skins to wear, and the slots that are thereby settled.</summary>
    (Dictionary<string, SkinData>, HashSet<string>) GenerateSkinStep01_ReplaceCategory(string categoryId, SkinData? skin)
    {
        var chosen = new Dictionary<string, SkinData>();
        var rivals = RivalsOf(categoryId);
        if (IsValidSkinName(skin?.skinName))
        {
            chosen[categoryId] = skin;
            rivals.ForEach(ResetToDefault);
            return (chosen, [.. rivals]);
        }
        if (categoryId.Length > 0) CharacterSkinsSaveData.SetSkinNameForPart(categoryId, None);
        foreach (string rival in rivals)
        {
            if (!IsWearingSkin(rival)) ResetToDefault(rival);
            chosen[rival] = CharacterSkinsSaveData.GetSkinDataForPart(rival);
        }
        return (chosen, [.. rivals]);
    }

    /// <summary>Adds every other slot, unless one that outranks it has something other than its default.</summary>
    void GenerateSkinStep02_AssignAllCustomisationCategories(
        string changedId, SkinGenerationRules rules, Dictionary<string, SkinData> chosen, HashSet<string> excluded)
    {
        bool Prevails(string other) =>
            !excluded.Contains(other) && CharacterSkinsSaveData.GetSkinNameForPart(other) != DefaultFor(other).skinName;
        foreach (string category in AllSlotCategoryIds)
        {
            if (excluded.Contains(category)) continue;
            var entry = GetSkinDataForCustomisationCategory(category, rules.forceDefaultSkinGeneration);
            if (category == changedId || IsInactiveSkinName(entry.skinName)) continue;
            if (RivalsAbove(category).Any(Prevails)) excluded.Add(category);
            else
            {
                excluded.UnionWith(RivalsOf(category));
                chosen[category] = entry;
            }
        }
    }

    bool GenerateSkinStep03_DoNewSkinsMatchOldSkins(Dictionary<string, SkinData> chosen, SkinGenerationRules rules) =>
        currentlyAppliedSkins is var (applied, wereChecked)
        && wereChecked == rules.companionSkinsCannotExistWithoutMainSkin
        && applied.Count == chosen.Count
        && chosen.All(slot => applied.TryGetValue(slot.Key, out var old) && old.skinName == slot.Value.skinName);

    async Task GenerateSkinStep04_AssignSkinEntriesToSkeleton(
        Dictionary<string, SkinData> chosen, SkinGenerationRules rules, CancellationToken cancel)
    {
        // The record may change while pictures load.
        var copies = chosen.ToDictionary(slot => slot.Key, slot => new SkinData(slot.Value));
        var worn = (rules.companionSkinsCannotExistWithoutMainSkin ? WithCompanions(copies) : copies)
            .Where(slot => IsValidSkinName(slot.Value.skinName))
            .OrderBy(slot => Array.IndexOf(AllSlotCategoryIds, slot.Key))
            .ToDictionary(slot => slot.Key, slot => FindSkin(slot.Value.skinName));
        await LoadRequiredTextures(worn.Values.SelectMany(skin => skin.Pictures), cancel);
        if (IsDestroyed) return;
        (currentSkin ??= new("New Skin")).Clear();
        foreach (var skin in worn.Values) currentSkin.AddSkin(skin);
        SkeletonAnimation.Skeleton!.SetSkin(currentSkin);
        (wornSkins, currentlyAppliedSkins) = (worn, (copies, rules.companionSkinsCannotExistWithoutMainSkin));
    }

    Dictionary<string, SkinData> WithCompanions(Dictionary<string, SkinData> chosen)
    {
        var worn = new Dictionary<string, SkinData>();
        foreach (var (category, skin) in chosen.Where(slot => slot.Value.skinName != None))
        {
            ValidateSkinEntry(category, skin, out var valid);
            var type = CharacterCustomisationConfig.GetCustomisationData(category).skinCustomisationType;
            if (type != CharacterCustomisationConfig.SkinCustomisationType.StandaloneSkin) continue;
            var instead = GetSpecialisedSkinHandlerForCategory(category)?.HandleSkinAttachmentsAssignment(category, this, valid, chosen);
            foreach (var (slot, part) in instead ?? new() { [category] = valid }) worn[slot] = part;
        }
        return worn;
    }

    Skin FindSkin(string name) => SkeletonData!.FindSkin(name)
        ?? throw new InvalidOperationException($"Unable to find skin with name '{name}' on skeleton data: {SkeletonData.Name}");
}
