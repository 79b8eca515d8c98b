using Larkspur.Utilities;
using Newtonsoft.Json;
using Veyra.Core;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>
/// A character on screen. It keeps its actor's choice for each slot, builds the skeleton's skin from those, and plays the matching
/// animations. Load a skin, then show the character. Nothing is saved unless requested.
/// </summary>
public partial class CharacterSkinHandler : BaseBehaviour
{
    /// <summary>A rig's default animation and skin for each slot, by slot category id.</summary>
    public sealed class CharacterRigDefaultInfo
    {
        public SerialisableDictionary<string, string> defaultAnimations = [], defaultSkins = [];
    }

    static CharacterCustomisationConfig? defaultCharacterCustomisationConfigAsset, assignedCustomisationConfigAsset;

    [Authored] string characterCustomisationConfigAddress = "";
    [Authored] protected string actorId = "Generic_Actor";

    /// <summary>If false, slots without a choice stay empty.</summary>
    [Authored] protected bool allowDefaultSkin = true;

    /// <summary>If false, the record is neither read from storage nor written to it.</summary>
    [Authored] protected bool canSaveSkinChanges = true;
    [Authored] protected bool isDebugCharacter;
    [Authored] SerialisableDictionary<string, CharacterRigDefaultInfo> rigTypeToDefaultRigInfoDict = [];

    CharacterSkinSaveData? characterSkinsSaveHandler;
    SkeletonAnimation? skeletonAnimation;
    SkeletonRenderer? meshRenderer;

    public string ActorId => actorId;

    public bool IsInitialised { get; private set; }

    /// <summary>The rig on screen, which follows the record's at the next build.</summary>
    public string CharacterRigTypeId { get; private set; } = "";

    public SkeletonData? SkeletonData => SkeletonAnimation.SkeletonData;

    public SkeletonAnimation SkeletonAnimation => skeletonAnimation ??= Required<SkeletonAnimation>(nameof(SkeletonAnimation));

    public SkeletonRenderer MeshRenderer => meshRenderer ??= Required<SkeletonRenderer>(nameof(MeshRenderer));

    public Engine.AnimationState? SkeletonAnimationState => SkeletonAnimation.State;

    /// <summary>Relative to other things in the world. Below a canvas, only the position in the tree counts.</summary>
    [NotAuthored]
    public SortingLayer SortingLayerName { get => Sorting.SortingLayer; set => Sorting.SortingLayer = value; }

    /// <inheritdoc cref="SortingLayerName"/>
    [NotAuthored]
    public int SortingLayerOrder { get => Sorting.SortingOrder; set => Sorting.SortingOrder = value; }

    [NotAuthored]
    public float Opacity { get => MeshRenderer.Color.a; set => MeshRenderer.Color.a = value; }

    public CharacterCustomisationConfig CharacterCustomisationConfig =>
        assignedCustomisationConfigAsset ?? defaultCharacterCustomisationConfigAsset
        ?? throw new InvalidOperationException($"{Name} has no rules of dressing yet: await its Initialise first.");

    /// <summary>The live record, loaded on first use.</summary>
    [NotAuthored]
    public CharacterSkinSaveData CharacterSkinsSaveData
    {
        get
        {
            if (characterSkinsSaveHandler is null) LoadSkinSaveData(actorId);
            return characterSkinsSaveHandler!;
        }
        set => characterSkinsSaveHandler = value;
    }

    SortingGroup Sorting => Required<SortingGroup>(nameof(SortingGroup));

    [ProgramLoad]
    static void Init() => defaultCharacterCustomisationConfigAsset = assignedCustomisationConfigAsset = null;

    /// <summary>Applies to all characters, overriding what their templates name.</summary>
    public static void SetCharacterCustomisationConfig(CharacterCustomisationConfig config) => assignedCustomisationConfigAsset = config;

    public virtual async Task Initialise(CancellationToken cancellationToken = default)
    {
        if (IsInitialised) return;
        if (assignedCustomisationConfigAsset is null)
            defaultCharacterCustomisationConfigAsset ??=
                await VeyraAssets.LoadAssetAsync<CharacterCustomisationConfig>(characterCustomisationConfigAddress, cancellationToken);
        if (IsDestroyed) return;
        SkeletonAnimation.SkeletonData = GetCachedSkeletonDataAsset(Female);
        IsInitialised = true;
    }

    /// <exception cref="InvalidOperationException">No skin has been loaded.</exception>
    public virtual void ShowCharacter()
    {
        if (IsDestroyed) return;
        if (generateSkinLock.LockActive)
            EngineLog.Warning("Skin generation in progress, ideally should wait for this to complete before showing character. "
                + $"Lock Stack Trace:\n{generateSkinLock.LockStackTrace}");
        if (currentSkin is null)
            throw new InvalidOperationException(
                "Skin has not yet been generated for this character. Must call 'LoadSkin' before showing character");
        Object.SetActive(true);
        MeshRenderer.Enabled = SkeletonAnimation.Enabled = true;
        PlayAllAssignedAnimations(true);
        Tint();
    }

    public void HideCharacter()
    {
        if (IsDestroyed) return;
        MeshRenderer.Enabled = SkeletonAnimation.Enabled = false;
        Object.SetActive(false);
    }

    /// <summary>Loads an actor's record. False if there was none that can be used as it is; defaults then fill the gaps.</summary>
    public bool LoadSkinSaveData(string actorId)
    {
        this.actorId = actorId;
        if (canSaveSkinChanges && TryLoad(actorId, isDebugCharacter) is { } stored)
        {
            characterSkinsSaveHandler = stored;
            return !stored.HasInvalidSaveData();
        }
        characterSkinsSaveHandler = new(actorId, Female, GetDefaultSkins(Female), isDebugCharacter);
        return false;
    }

    public void SaveCharacterSkinsData()
    {
        if (canSaveSkinChanges) CharacterSkinsSaveData.Save();
    }

    /// <summary>The rig's skeleton, which all its characters share.</summary>
    public SkeletonData GetCachedSkeletonDataAsset(string rigId) =>
        CharacterCustomisationConfig.GetRigDataInfo(rigId).skeletonDataAsset
        ?? throw new InvalidOperationException("SkeletonAnimation component is missing skeletonDataAsset");

    public bool IsValidSkinPath(string rigId, string? skinPath) =>
        CharacterCustomisationConfig.GetRigDataInfo(rigId).skeletonDataAsset?.FindSkin(skinPath) != null;

    public bool CanAssignSkinForCurrentRig(string? skinPath) => IsValidSkinPath(CharacterRigTypeId, skinPath);

    public IReadOnlyList<Skin> GetAllAssignableSkins(string rigId) => GetCachedSkeletonDataAsset(rigId).Skins;

    public IReadOnlyList<Skin> GetAllAssignableSkinsForCurrentRig() => GetAllAssignableSkins(CharacterRigTypeId);

    /// <summary>The names of a slot's skins, preceded by "N\A" if the slot can be empty.</summary>
    public List<string> GetAllAssignableSkinsForCategory(string rigId, CustomisationSlotCategory category)
    {
        var names = SkinNamesOf(rigId, category.ToString());
        return [.. CharacterCustomisationConfig.GetCustomisationData(category).canBeRemoved ? names.Prepend(None) : names];
    }

    public SkinData GetDefaultSkinForCategory(string rigId, CustomisationSlotCategory category) =>
        GetDefaultSkinForCategory(rigId, category.ToString());

    /// <summary>A new choice, which is empty for a slot that needs no default.</summary>
    public virtual SkinData GetDefaultSkinForCategory(string rigId, string categoryId)
    {
        if (!allowDefaultSkin || !CharacterCustomisationConfig.GetCustomisationData(categoryId).NeedsDefault) return new();
        string? authored = rigTypeToDefaultRigInfoDict.GetValueOrDefault(rigId)?.defaultSkins.GetValueOrDefault(categoryId);
        return new() { skinName = IsValidSkinPath(rigId, authored) ? authored! : SkinNamesOf(rigId, categoryId).FirstOrDefault(None) };
    }

    public Dictionary<string, SkinData> GetDefaultSkins(string rigId) =>
        AllSlotCategoryIds.ToDictionary(category => category, category => GetDefaultSkinForCategory(rigId, category));

    /// <summary>Whether the current rig has a twin of a skin made for the other rig.</summary>
    public virtual bool CheckForUnisexVariant(string skinPath, out string variant)
    {
        variant = "";
        return false;
    }

    public bool IsWearingSkin(CustomisationSlotCategory category) => IsWearingSkin(category.ToString());

    public bool IsWearingSkin(string categoryId) => IsValidSkinName(CharacterSkinsSaveData.GetSkinNameForPart(categoryId));

    public SkinData GetSkinDataForCustomisationCategory(CustomisationSlotCategory category, bool fallbackToDefaultSkinIfNull) =>
        GetSkinDataForCustomisationCategory(category.ToString(), fallbackToDefaultSkinIfNull);

    /// <summary>The record's own entry.</summary>
    /// <param name="fallbackToDefaultSkinIfNull">Writes the default's name into an entry that is empty or that the rig can't wear.</param>
    public SkinData GetSkinDataForCustomisationCategory(string categoryId, bool fallbackToDefaultSkinIfNull)
    {
        var entry = CharacterSkinsSaveData.GetSkinDataForPart(categoryId);
        if (fallbackToDefaultSkinIfNull && !CanAssignSkinForCurrentRig(entry.skinName)) entry.skinName = DefaultFor(categoryId).skinName;
        return entry;
    }

    public string GetSkinNameForCustomisationCategory(CustomisationSlotCategory category) =>
        GetSkinNameForCustomisationCategory(category.ToString());

    public string GetSkinNameForCustomisationCategory(string categoryId) =>
        IsWearingSkin(categoryId) ? CharacterSkinsSaveData.GetSkinNameForPart(categoryId) : DefaultFor(categoryId).skinName;

    /// <summary>An actor's stored record; null if there is none, or it can't be read.</summary>
    protected static CharacterSkinSaveData? TryLoad(string actor, bool isDebug, bool readOnly = false)
    {
        try { return CharacterSkinSaveData.LoadOrGenerateNewCharacter(actor, out var record, isDebug, readOnly) ? record : null; }
        catch (JsonException error)
        {
            // Clothes that can't be read mustn't keep the game from starting.
            EngineLog.Warning($"The saved look of {actor} can't be read: {error.Message}");
            return null;
        }
    }

    /// <summary>The names of the skins in a slot's folder.</summary>
    internal IEnumerable<string> SkinNamesOf(string rigId, string categoryId)
    {
        string folder = CharacterCustomisationConfig.GetCustomisationData(categoryId).GetPathIdentifier(rigId);
        if (folder.Length == 0) return [];
        return GetAllAssignableSkins(rigId).Select(skin => skin.Name).Where(name => name.StartsWith(folder, StringComparison.Ordinal));
    }

    SkinData DefaultFor(string categoryId) => GetDefaultSkinForCategory(CharacterRigTypeId, categoryId);

    T Required<T>(string role) where T : Component =>
        GetComponent<T>() ?? throw new InvalidOperationException($"{role} is null on character: '{Name}'");
}
