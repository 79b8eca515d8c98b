using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Framework;
using Veyra.Scripts;
using Veyra.Server;
using static Veyra.CharacterCreator.CharacterCreatorGameSpecificConsts.StylesInfo;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.GameSpecificJsonSaveDataClasses;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>What the daily goals need to know about clothes.</summary>
public interface ICharacterCustomisationService : IService
{
    /// <summary>The slots for which something can be bought.</summary>
    IEnumerable<string> GetCustomisationCategoryIds();

    /// <summary>Whether a style of the slot is on sale to this player, even if it isn't affordable yet.</summary>
    bool HasItemAvailableForPurchase(string categoryId);

    bool StyleIsInCategory(string styleId, string categoryId);

    /// <summary>The empty id for a slot without a name.</summary>
    LocID GetCustomisationCategoryLocId(string categoryId);
}

/// <summary>Provides all styles and authored characters, and links the styles to the server's catalogue.</summary>
[DependsOn(typeof(VeyraRemoteAssetsService))]
public sealed class CharacterCustomisationService
    : Component, IServiceAsync, ICharacterCustomisationService, IRegisterEmbeddedScriptInterface
{
    [Authored] string characterCustomisationConfigAddress = "", characterJsonTxtFileAddress = "", stylesJsonTxtFileAddress = "";

    /// <summary>Created on first use, which is after the catalogue has arrived, and again after that is reloaded.</summary>
    Dictionary<CharacterRigType, List<StyleData>>? styleDataPerRig;

    public CharacterCustomisationConfig CharacterCustomisationConfig { get; private set; } = null!;

    public CharactersSaveDataClass CharactersData { get; private set; } = new();

    public StylesSaveDataClassPerRig StylesData { get; private set; } = new();

    /// <summary>All styles of each rig, hidden ones too, in the file's order.</summary>
    public Dictionary<CharacterRigType, List<StyleData>> StyleDataPerRig => styleDataPerRig ??= AllRigTypes.ToDictionary(rig => rig, Bind);

    public string EssentialsLoadingMessage => "Loading Character Customisation Items";

    public string FinalLoadingMessage => "";

    public IEnumerable<IEmbeddedScriptInterface> EmbeddedScriptInterfaces => [new CustomisationEmbeddedScriptService()];

    public async Task InitEssentials()
    {
        CharacterCustomisationConfig = await Load<CharacterCustomisationConfig>(characterCustomisationConfigAddress);
        CharacterSkinHandler.SetCharacterCustomisationConfig(CharacterCustomisationConfig);
        CharactersData = CreatorFiles.Read<CharactersSaveDataClass>(await Load<string>(characterJsonTxtFileAddress));
        StylesData = CreatorFiles.Read<StylesSaveDataClassPerRig>(await Load<string>(stylesJsonTxtFileAddress));
    }

    public Task InitFinal()
    {
        styleDataPerRig = null;
        ServerService.OnReFetch += ForgetPlayer;
        return Task.CompletedTask;
    }

    protected override void OnDestroy() => ServerService.OnReFetch -= ForgetPlayer;

    public Character? GetCharacterWithCreatorId(string? name) =>
        CharactersData.characters.Find(character => (character.characterName ?? "") == (name ?? ""));

    public Dictionary<string, SkinData> GetSkinsForCharacter(string name) =>
        GetCharacterWithCreatorId(name)?.appliedSkinsPerCustomisationCategory ?? [];

    /// <summary>An empty record for a rig that the file doesn't have.</summary>
    public StylesSaveDataClass StylesOf(string rigId) => StylesData.saveDataPerRig.GetValueOrDefault(rigId) ?? new();

    public bool GetStyleInfoFromStyleId(string styleId, out string categoryId, out StyleCustomisationItemsContents style) =>
        GetStyleInfoFromStyleId(styleId, out _, out categoryId, out style);

    public bool GetStyleInfoFromStyleId(
        string styleId, out CharacterRigType foundRig, out string foundCategoryId, out StyleCustomisationItemsContents foundStyle)
    {
        foreach (var rig in AllRigTypes)
            foreach (var (categoryId, styles) in StylesOf(rig.ToString()).stylesContentsSaveData.stylesPerCustomisationCategory)
                foreach (var style in styles)
                {
                    if (!style.CompareStyleID(styleId)) continue;
                    (foundRig, foundCategoryId, foundStyle) = (rig, categoryId, style);
                    return true;
                }
        (foundRig, foundCategoryId, foundStyle) = (CharacterRigType.Female, "", new());
        return false;
    }

    public bool GetStyleDataFromStyleId(
        string styleId, out CharacterRigType foundRig, out string categoryId, [NotNullWhen(true)] out StyleData? data)
    {
        foreach (var (rig, styles) in StyleDataPerRig)
            foreach (var style in styles)
            {
                if (!style.StyleInfo.CompareStyleID(styleId)) continue;
                (foundRig, categoryId, data) = (rig, style.StyleInfo.customisationCategoryId, style);
                return true;
            }
        (foundRig, categoryId, data) = (CharacterRigType.Female, "", null);
        return false;
    }

    /// <summary>The styles of a slot that the wardrobe shows for the player's rig.</summary>
    public List<StyleData> GetCategoryStyleData(string categoryId) =>
        GetCategoryStyleData(VeyraCharacterSkinHandler.PlayerCharacterRigTypeId, categoryId);

    public List<StyleData> GetCategoryStyleData(string rigId, string categoryId) =>
        [.. StyleDataOf(rigId).Where(style => style.StyleInfo.showStyleInGame && style.StyleInfo.customisationCategoryId == categoryId)];

    public bool StyleIsInCategory(string styleId, string categoryId) =>
        GetCategoryStyleData(categoryId).Exists(style => style.StyleId == styleId);

    public bool HasItemAvailableForPurchase(string categoryId) =>
        GetCategoryStyleData(categoryId).Exists(style => !style.IsOwned() && !style.IsLocked() && style.PurchaseCurrencyType.Length > 0);

    public LocID GetCustomisationCategoryLocId(string categoryId)
    {
        int index = Array.IndexOf(AllSlotCategoryIds, categoryId);
        return new(index < 0 ? 0 : CustomisationSlotLocIds.GetValueOrDefault(AllSlotCategories[index]));
    }

    public IEnumerable<string> GetCustomisationCategoryIds() =>
        AllStyleSectionTypes.Where(collection => collection != StyleCollectionType.Appearance).SelectMany(CategoryIdsOf);

    /// <param name="rigId">Null or empty for both.</param>
    public bool HasNewStyleItemsToShow(string? rigId = null) => CheckAnyStyleItems(style => style.NeedsNotificationMark, rigId);

    /// <summary>Whether a style that is new to the player can be paid for.</summary>
    public bool HasPurchasableStyleItems(string rigId) =>
        CheckAnyStyleItems(style => style.NeedsNotificationMark && style.Purchasable(), rigId);

    public bool CheckAnyStyleItems(Func<StyleData, bool> test, string? rigId = null) =>
        (string.IsNullOrEmpty(rigId) ? StyleDataPerRig.Values.SelectMany(styles => styles) : StyleDataOf(rigId)).Any(test);

    /// <summary>The same name for the other rig.</summary>
    public static string GetSkinVariantForOtherRig(string name) =>
        name.Contains("F-") ? name.Replace("F-", "M-") : name.Replace("M-", "F-");

    /// <summary>The twin of a skin, a style or a catalogue item: "F-top-03" and "M-top-03b".</summary>
    public static string GetUnisexOptionVariant(string name) =>
        GetSkinVariantForOtherRig(name.EndsWith('b') ? name[..^1] : name + "b");

    /// <summary>Whether the character can wear the skin's twin.</summary>
    public static bool CheckForUnisexOptionVariant(CharacterSkinHandler character, string skinPath, out string variant) =>
        character.CanAssignSkinForCurrentRig(variant = GetUnisexOptionVariant(skinPath));

    List<StyleData> StyleDataOf(string rigId) => Enum.TryParse(rigId, out CharacterRigType rig) ? StyleDataPerRig[rig] : [];

    List<StyleData> Bind(CharacterRigType rig) =>
        [.. StylesOf(rig.ToString()).stylesContentsSaveData.stylesPerCustomisationCategory
            .SelectMany(slot => slot.Value.Select(style => Bind(new BackendStyle(slot.Key, style))))];

    /// <summary>A man's style without its own item shares that of its twin.</summary>
    static StyleData Bind(BackendStyle style)
    {
        ICatalogItem? Find(string styleId) =>
            ServerService.GetCatalogItem(style.GetBackendItemIdFromUniqueStyleId(styleId), ignoreHidden: true);
        string id = style.GetStyleId();
        return new(Find(id) ?? (id.Contains("M-") ? Find(GetUnisexOptionVariant(id)) : null), style);
    }

    Task ForgetPlayer()
    {
        CharacterSkinSaveData.ClearSkinDataCache();
        styleDataPerRig = null;
        return Task.CompletedTask;
    }

    static async Task<T> Load<T>(string address, [CallerArgumentExpression(nameof(address))] string field = "")
        where T : class
    {
        if (address.Length == 0) throw new InvalidOperationException($"{field} has not been assigned.");
        string kind = typeof(T) == typeof(string) ? nameof(TextAsset) : typeof(T).Name;
        return await VeyraAssets.LoadAssetAsync<T>(address)
            ?? throw new InvalidOperationException($"Could not convert {field} into a {kind} is this an invalid address or file type?");
    }
}

/// <summary>What scripts can ask about clothes.</summary>
public sealed class CustomisationEmbeddedScriptService : IEmbeddedScriptInterface
{
    public string InterfaceName => "customisation";

    public bool HasUnViewedStyleItems => Service.Get<CharacterCustomisationService>().HasNewStyleItemsToShow();

    public bool HasPurchasableStyleItems =>
        Service.Get<CharacterCustomisationService>().HasPurchasableStyleItems(VeyraCharacterSkinHandler.PlayerCharacterRigTypeId);
}
