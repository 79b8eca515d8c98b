using Larkspur.Utilities;
using Newtonsoft.Json;
using Veyra.Server;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>What an actor wears, for each rig that it has had. Reading a slot that has no entry adds an empty one.</summary>
public sealed class CharacterSkinSaveData
{
    /// <summary>By slot category id.</summary>
    public sealed class SkinDetailsDict : SerialisableDictionary<string, SkinData>;

    public sealed class SkinDetailsDictPerRig : SerialisableDictionary<string, SkinDetailsDict>;

    static readonly Dictionary<string, CharacterSkinSaveData> skinSaveDataCache = [];

    /// <summary>A friend's record comes from outside, so it must not name classes.</summary>
    static readonly JsonSerializerSettings reading = new()
    {
        TypeNameHandling = TypeNameHandling.None,
        MetadataPropertyHandling = MetadataPropertyHandling.Ignore,
        DateParseHandling = DateParseHandling.None,
        NullValueHandling = NullValueHandling.Ignore,
    };

    public string characterRigType;

    /// <summary>Whether the record stays on this device.</summary>
    public bool isDebugCharacter;

    /// <summary>The skins of the female rig.</summary>
    public SkinDetailsDict skinDetailsDict = [];
    public SkinDetailsDictPerRig skinDetailsDictAdditionalRigs = [];

    public CharacterSkinSaveData() : this("Default", Female, false) { }

    public CharacterSkinSaveData(string actorId, string rigId, bool isDebugCharacter)
    {
        (ActorId, characterRigType, this.isDebugCharacter) = (actorId, rigId, isDebugCharacter);
        ResetToDefault();
    }

    public CharacterSkinSaveData(
        string actorId, string rigId, IReadOnlyDictionary<string, SkinData> defaultSkins, bool isDebugCharacter)
        : this(actorId, rigId, isDebugCharacter) => ApplySkins(defaultSkins);

    public CharacterSkinSaveData(CharacterSkinSaveData other)
    {
        (ActorId, characterRigType, isDebugCharacter) = (other.ActorId, other.characterRigType, other.isDebugCharacter);
        skinDetailsDict = Copy(other.skinDetailsDict);
        foreach (var (rig, skins) in other.skinDetailsDictAdditionalRigs) skinDetailsDictAdditionalRigs[rig] = Copy(skins);
    }

    public string ActorId { get; private set; }

    public string CharacterRigTypeID
    {
        get => characterRigType;
        set => characterRigType = value;
    }

    public string SaveKey => GetSaveKey(ActorId);

    public SkinDetailsDict SkinDetailsDictForCurrentRig
    {
        get
        {
            if (characterRigType == Female) return skinDetailsDict;
            return skinDetailsDictAdditionalRigs.GetValueOrDefault(characterRigType)
                ?? (skinDetailsDictAdditionalRigs[characterRigType] = []);
        }
    }

    [ProgramLoad]
    static void Init() => ClearSkinDataCache();

    public static void ClearSkinDataCache() => skinSaveDataCache.Clear();

    public static string GetSaveKey(string actorId) => "CharSkinData_" + actorId;

    /// <summary>Returns the stored record, or else false and a new, empty one.</summary>
    /// <param name="readOnly">Returns the shared record, which must not be changed, instead of a copy.</param>
    public static bool LoadOrGenerateNewCharacter(string actorId, out CharacterSkinSaveData record, bool isDebugCharacter, bool readOnly)
    {
        string key = GetSaveKey(actorId);
        string? json = isDebugCharacter ? LocalSaveData.GetString(key, "") : SaveData.GetString(key, "");
        if (string.IsNullOrEmpty(json))
        {
            record = new(actorId, Female, isDebugCharacter);
            return false;
        }
        if (!skinSaveDataCache.TryGetValue(key, out var known)) skinSaveDataCache[key] = known = FromJson(json);
        record = readOnly ? known : new(known) { ActorId = actorId, isDebugCharacter = isDebugCharacter };
        return true;
    }

    /// <summary>Reads a record, the player's own or a friend's. Whatever is missing or null is as in a new record.</summary>
    /// <exception cref="JsonException">The text isn't such a record.</exception>
    public static CharacterSkinSaveData FromJson(string json)
    {
        var record = new CharacterSkinSaveData();
        JsonConvert.PopulateObject(json, record, reading);
        if (record.characterRigType is not (Female or Male)) record.characterRigType = Female;
        // Copying replaces nulls in the maps.
        return new(record);
    }

    /// <summary>Writes it to the player's data. Saving that sends it to the server.</summary>
    public void Save()
    {
        string json = GetSaveDataAsJson();
        skinSaveDataCache[SaveKey] = new(this);
        if (isDebugCharacter) LocalSaveData.SetString(SaveKey, json);
        else SaveData.SetString(SaveKey, json);
    }

    public string GetSaveDataAsJson() => JsonHelper.SerializeToMinimalJson(this);

    /// <summary>Copies everything but the actor.</summary>
    public void SetSaveDataViaJson(string json)
    {
        var read = FromJson(json);
        (skinDetailsDict, skinDetailsDictAdditionalRigs) = (read.skinDetailsDict, read.skinDetailsDictAdditionalRigs);
        (characterRigType, isDebugCharacter) = (read.characterRigType, read.isDebugCharacter);
    }

    public void ResetToDefault()
    {
        skinDetailsDict.Clear();
        skinDetailsDictAdditionalRigs.Clear();
        foreach (string category in AllSlotCategoryIds) SetPartColour(category, Color.White);
        SetPartColour(nameof(CustomisationSlotCategory.Iris), new(0, 0, 1));
        SetPartColour(nameof(CustomisationSlotCategory.Mouth), new(1, 0, 0));
        SetPartColour(nameof(CustomisationSlotCategory.Hair), Color.Parse("#FFCAB6"));
        SetPartColour(nameof(CustomisationSlotCategory.Eyebrows), Color.Parse("#251616"));
    }

    public void ApplySkins(IReadOnlyDictionary<string, SkinData> skins)
    {
        foreach (var (category, skin) in skins)
            if (skin != null) SkinDetailsDictForCurrentRig[category] = new(skin);
    }

    /// <summary>Whether the female rig wears something that isn't hers.</summary>
    public bool HasInvalidSaveData() => AllSlotCategoryIds.Any(category =>
        skinDetailsDict.TryGetValue(category, out var skin) && skin.skinName != None && skin.skinName?.Contains("F-") != true);

    public bool HasSetupSkinsForRig(string rigId) =>
        (rigId == Female ? skinDetailsDict : skinDetailsDictAdditionalRigs.GetValueOrDefault(rigId))?.Count > 0;

    /// <summary>The short names of the current rig's skins, separated by commas, with nothing for an empty slot.</summary>
    public string GetIdString()
    {
        var names = SkinDetailsDictForCurrentRig.Values.Select(skin => skin.skinName);
        return string.Join(',', names.Select(name => IsValidSkinName(name) ? $"{ShortName(name)}" : ""));
    }

    /// <summary>The record's own entry: changing it changes the record.</summary>
    public SkinData GetSkinDataForPart(string categoryId) =>
        SkinDetailsDictForCurrentRig.GetValueOrDefault(categoryId) ?? (SkinDetailsDictForCurrentRig[categoryId] = new());

    /// <summary>Stores a copy, in another colour or material if one is given.</summary>
    public void SetSkinDataForPart(string categoryId, SkinData? skin, Color? tintColour = null, string? materialOverride = null)
    {
        var copy = SkinDetailsDictForCurrentRig[categoryId] = new(skin);
        if (tintColour is { } tint) copy.tintColour = tint;
        if (!string.IsNullOrEmpty(materialOverride)) copy.materialOverride = materialOverride;
    }

    public string GetSkinNameForPart(string categoryId) => GetSkinDataForPart(categoryId).skinName;

    public void SetSkinNameForPart(string categoryId, string name) => GetSkinDataForPart(categoryId).skinName = name;

    public Color GetPartColour(string categoryId) => GetSkinDataForPart(categoryId).tintColour;

    public void SetPartColour(string categoryId, Color colour) => GetSkinDataForPart(categoryId).tintColour = colour;

    public string GetPartMaterial(string categoryId) => GetSkinDataForPart(categoryId).materialOverride;

    public void SetPartMaterial(string categoryId, string name) => GetSkinDataForPart(categoryId).materialOverride = name;

    static SkinDetailsDict Copy(SkinDetailsDict? skins)
    {
        var copy = new SkinDetailsDict();
        foreach (var (category, skin) in skins ?? []) copy[category] = new(skin);
        return copy;
    }
}
