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

    /// <summary>A friend's record comes from outside: it may not name classes.</summary>
    static readonly JsonSerializerSettings reading = new()
    {
        TypeNameHandling = TypeNameHandling.None,
        MetadataPropertyHandling = MetadataPropertyHandling.Ignore,
        DateParseHandling = DateParseHandling.None,
        NullValueHandling = NullValueHandling.Ignore,
    };

    public string characterRigType;

    /// <summary>The record stays on this device.</summary>
    public bool isDebugCharacter;

    /// <summary>The skins of the female rig.</summary>
    public SkinDetailsDict skinDetailsDict = [];
    public SkinDetailsDictPerRig skinDetailsDictAdditionalRigs = [];

    public CharacterSkinSaveData() : this("Default", Female, false) { }

    public CharacterSkinSaveData(string _actorId, string _rigId, bool _isDebugCharacter)
    {
        (ActorId, characterRigType, isDebugCharacter) = (_actorId, _rigId, _isDebugCharacter);
        ResetToDefault();
    }

    public CharacterSkinSaveData(
        string _actorId, string _rigId, IReadOnlyDictionary<string, SkinData> _defaultSkins, bool _isDebugCharacter)
        : this(_actorId, _rigId, _isDebugCharacter) => ApplySkins(_defaultSkins);

    public CharacterSkinSaveData(CharacterSkinSaveData _other)
    {
        (ActorId, characterRigType, isDebugCharacter) = (_other.ActorId, _other.characterRigType, _other.isDebugCharacter);
        skinDetailsDict = Copy(_other.skinDetailsDict);
        foreach (var (rig, skins) in _other.skinDetailsDictAdditionalRigs) skinDetailsDictAdditionalRigs[rig] = Copy(skins);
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

    public static string GetSaveKey(string _actorId) => "CharSkinData_" + _actorId;

    /// <summary>Gives the stored record, or else a new and empty one and false.</summary>
    /// <param name="_readOnly">Gives the record that all share, which must not be changed, instead of a copy.</param>
    public static bool LoadOrGenerateNewCharacter(
        string _actorId, out CharacterSkinSaveData _record, bool _isDebugCharacter, bool _readOnly)
    {
        string key = GetSaveKey(_actorId);
        string? json = _isDebugCharacter ? LocalSaveData.GetString(key, "") : SaveData.GetString(key, "");
        if (string.IsNullOrEmpty(json))
        {
            _record = new(_actorId, Female, _isDebugCharacter);
            return false;
        }
        if (!skinSaveDataCache.TryGetValue(key, out var known)) skinSaveDataCache[key] = known = FromJson(json);
        _record = _readOnly ? known : new(known) { ActorId = _actorId, isDebugCharacter = _isDebugCharacter };
        return true;
    }

    /// <summary>Reads a record, one's own or a friend's. What the text leaves out, or has as null, is as in a new record.</summary>
    /// <exception cref="JsonException">The text is no such record.</exception>
    public static CharacterSkinSaveData FromJson(string _json)
    {
        var record = new CharacterSkinSaveData();
        JsonConvert.PopulateObject(_json, record, reading);
        if (record.characterRigType is not (Female or Male)) record.characterRigType = Female;
        // Copying fills what is null in the maps.
        return new(record);
    }

    /// <summary>Writes it into the player's data. Whoever saves that sends it to the server.</summary>
    public void Save()
    {
        string json = GetSaveDataAsJson();
        skinSaveDataCache[SaveKey] = new(this);
        if (isDebugCharacter) LocalSaveData.SetString(SaveKey, json);
        else SaveData.SetString(SaveKey, json);
    }

    public string GetSaveDataAsJson() => JsonHelper.SerializeToMinimalJson(this);

    /// <summary>Takes over everything but the actor.</summary>
    public void SetSaveDataViaJson(string _json)
    {
        var read = FromJson(_json);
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

    public void ApplySkins(IReadOnlyDictionary<string, SkinData> _skins)
    {
        foreach (var (category, skin) in _skins)
            if (skin != null) SkinDetailsDictForCurrentRig[category] = new(skin);
    }

    /// <summary>Whether the female rig wears something that isn't hers.</summary>
    public bool HasInvalidSaveData() => AllSlotCategoryIds.Any(category =>
        skinDetailsDict.TryGetValue(category, out var skin) && skin.skinName != None && skin.skinName?.Contains("F-") != true);

    public bool HasSetupSkinsForRig(string _rigId) =>
        (_rigId == Female ? skinDetailsDict : skinDetailsDictAdditionalRigs.GetValueOrDefault(_rigId))?.Count > 0;

    /// <summary>The short names of the current rig's skins between commas, nothing for an empty slot.</summary>
    public string GetIdString()
    {
        var names = SkinDetailsDictForCurrentRig.Values.Select(skin => skin.skinName);
        return string.Join(',', names.Select(name => IsValidSkinName(name) ? $"{ShortName(name)}" : ""));
    }

    /// <summary>The record's own entry: changing it changes the record.</summary>
    public SkinData GetSkinDataForPart(string _categoryId) =>
        SkinDetailsDictForCurrentRig.GetValueOrDefault(_categoryId) ?? (SkinDetailsDictForCurrentRig[_categoryId] = new());

    /// <summary>Stores a copy, in another colour or material where one is given.</summary>
    public void SetSkinDataForPart(string _categoryId, SkinData? _skin, Color? _tintColour = null, string? _materialOverride = null)
    {
        var copy = SkinDetailsDictForCurrentRig[_categoryId] = new(_skin);
        if (_tintColour is { } tint) copy.tintColour = tint;
        if (!string.IsNullOrEmpty(_materialOverride)) copy.materialOverride = _materialOverride;
    }

    public string GetSkinNameForPart(string _categoryId) => GetSkinDataForPart(_categoryId).skinName;

    public void SetSkinNameForPart(string _categoryId, string _name) => GetSkinDataForPart(_categoryId).skinName = _name;

    public Color GetPartColour(string _categoryId) => GetSkinDataForPart(_categoryId).tintColour;

    public void SetPartColour(string _categoryId, Color _colour) => GetSkinDataForPart(_categoryId).tintColour = _colour;

    public string GetPartMaterial(string _categoryId) => GetSkinDataForPart(_categoryId).materialOverride;

    public void SetPartMaterial(string _categoryId, string _name) => GetSkinDataForPart(_categoryId).materialOverride = _name;

    static SkinDetailsDict Copy(SkinDetailsDict? skins)
    {
        var copy = new SkinDetailsDict();
        foreach (var (category, skin) in skins ?? []) copy[category] = new(skin);
        return copy;
    }
}
