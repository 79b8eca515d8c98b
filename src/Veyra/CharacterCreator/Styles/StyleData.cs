using Backend.Client;
using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using Veyra.Progression;
using Veyra.Server;
using static Veyra.CharacterCreator.CustomisationSlotCategory;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>A style with its catalogue item. Its price, and whether it is owned, are looked up each time.</summary>
public sealed class StyleData(ICatalogItem? catalogItem, GameSpecificJsonSaveDataClasses.BackendStyle style)
{
    readonly string needsNotificationMarkSaveKey = $"StyleNotifMark-{style.customisationCategoryId}-{style.GetStyleId()}";

    /// <summary>Null for a style that is free for everyone.</summary>
    public ICatalogItem? CatalogItem { get; } = catalogItem;

    public GameSpecificJsonSaveDataClasses.BackendStyle StyleInfo { get; } = style;

    public string StyleId { get; } = style.GetStyleId();

    /// <summary>Whether it is new to the player, and hasn't been viewed on this device yet.</summary>
    public bool NeedsNotificationMark
    {
        get => LocalSaveData.GetBool(needsNotificationMarkSaveKey);
        set => LocalSaveData.SetBool(needsNotificationMarkSaveKey, value);
    }

    /// <summary>Empty if there is no price.</summary>
    public string PurchaseCurrencyType => ServerService.GetPrice(CatalogItem).Currency;

    public int PurchaseCost => ServerService.GetPrice(CatalogItem).Amount;

    /// <summary>The style id of an item; null if the item isn't a style.</summary>
    public static string? IdOf(ICatalogItem? item)
    {
        if (item?.ItemClass != GarmentIds.ItemClass) return null;
        return item.CustomData.GetValueOrDefault("styleSkinValues") is JObject { Count: > 0 } skins
            ? GarmentIds.StyleOf(skins.PropertyValues().Select(skin => (string?)skin["skinName"]))
            : throw new InvalidOperationException($"The style {item.ItemId} of the catalogue has no styleSkinValues.");
    }

    /// <summary>Owning a style includes its twin on the other rig.</summary>
    public bool IsOwned()
    {
        if (CatalogItem is null) return true;
        if (ServerService.User.Inventory is not { } inventory) return false;
        string twin = CharacterCustomisationService.GetUnisexOptionVariant(CatalogItem.ItemId);
        return inventory.Items.Any(item => item.ItemId == CatalogItem.ItemId || item.ItemId == twin)
            || !StyleInfo.isBundleItem && PurchaseCost == 0 && !IsLockedByStory(StyleId);
    }

    public bool IsLocked(string? styleId = null) => !IsOwned() && (StyleInfo.isBundleItem || IsLockedByStory(styleId ?? StyleId));

    public bool Purchasable() => !IsOwned() && !IsLocked() && ServerService.User.Currency.CanAfford(PurchaseCost, PurchaseCurrencyType);

    static bool IsLockedByStory(string styleId) => Service.Get<IProgressionSystemService>().IsLockedStyle(styleId);
}

public static class GameSpecificJsonSaveDataClasses
{
    /// <summary>A style, and the slot under which it is stored.</summary>
    public sealed class BackendStyle : StyleCustomisationItemsContents
    {
        public string customisationCategoryId = "";

        public BackendStyle() { }

        public BackendStyle(string categoryId, StyleCustomisationItemsContents style) : base(style) => customisationCategoryId = categoryId;

        public string GetBackendItemId() => GetBackendItemIdFromUniqueStyleId(GetStyleId());

        public string GetBackendItemIdFromUniqueStyleId(string styleId) => GarmentIds.ItemOf(customisationCategoryId, styleId);
    }
}

public static class CharacterCreatorGameSpecificConsts
{
    /// <summary>How the wardrobe groups the slots.</summary>
    public static class StylesInfo
    {
        [Flags]
        public enum StyleCollectionType { Appearance = 1, Tops = 2, Legwear = 4, Outfits = 8, Shoes = 16, Accessories = 32 }

        public static readonly StyleCollectionType[] AllStyleSectionTypes = Enum.GetValues<StyleCollectionType>();

        /// <summary>Each inner list is one tab.</summary>
        public static readonly CustomisationSlotCategory[][]
            AppearanceCategories = [[Face], [Hair], [Eyes], [Eyelashes], [Eyebrows], [Nose], [Mouth], [Makeup], [Blush]],
            OutfitCategories = [[ClothingOutfit], [ClothingTop], [ClothingBottom], [ClothingShoes]],
            AccessoriesCategories =
            [
                [AccessoryEyewear], [AccessoryHat], [AccessoryNecklace], [AccessoryBag, AccessoryBag_Shoulder], [AccessoryBracelet],
                [AccessoryEarrings],
            ];

        public static readonly Dictionary<StyleCollectionType, CustomisationSlotCategory[][]>
            CustomisationCategoriesForStyleTypeCollection = new()
        {
            [StyleCollectionType.Appearance] = AppearanceCategories,
            [StyleCollectionType.Outfits] = OutfitCategories,
            [StyleCollectionType.Accessories] = AccessoriesCategories,
        };

        /// <summary>By slot category id. Slots that the wardrobe doesn't offer are missing.</summary>
        public static readonly Dictionary<string, StyleCollectionType> CustomisationSlotCategoryToStyleTypeCollection =
            AllStyleSectionTypes.SelectMany(type => CategoryIdsOf(type).Select(id => KeyValuePair.Create(id, type))).ToDictionary();

        /// <summary>The hashes of the slots' names in the text tables.</summary>
        public static readonly Dictionary<CustomisationSlotCategory, int> CustomisationSlotLocIds = new()
        {
            [Hair] = -1342763098, [Face] = -1083902131, [Body] = -1245268464, [Eyes] = -2085077582, [Eyebrows] = -1542886744,
            [Eyelashes] = -1417494923, [Nose] = 2088671455, [Mouth] = 1748895191, [Makeup] = -2101292985, [Blush] = -1961219962,
            [ClothingTop] = -2112186556, [ClothingBottom] = 1213533284, [ClothingOutfit] = -2067595996, [ClothingShoes] = -1006824592,
            [AccessoryEyewear] = 484059652, [AccessoryHat] = 1692035206, [AccessoryBag] = 1692035263, [AccessoryBag_Shoulder] = 1692035263,
            [AccessoryBracelet] = -1524591168, [AccessoryEarrings] = -1148096255, [AccessoryNecklace] = 5021808,
        };

        /// <summary>The slots of a collection, tab by tab.</summary>
        public static IEnumerable<string> CategoryIdsOf(StyleCollectionType collection)
        {
            var tabs = CustomisationCategoriesForStyleTypeCollection.GetValueOrDefault(collection) ?? [];
            return tabs.SelectMany(tab => tab).Select(slot => slot.ToString());
        }
    }
}
