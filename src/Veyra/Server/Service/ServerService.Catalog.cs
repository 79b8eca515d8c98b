using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Logging;
using Veyra.Core;

namespace Veyra.Server;

// Item lookup. An A/B variant of an item has the item's id, followed by "_" and a letter.
public sealed partial class ServerService
{
    /// <summary>The filter replaces the list and refills the lookup in each pass.</summary>
    IReadOnlyList<ICatalogItem>? catalogItems;

    readonly Dictionary<string, ICatalogItem> catalogItemsLookup = [];

    public static IReadOnlyList<ICatalogItem> CatalogItems => instance.OrNull()?.catalogItems ?? throw NotInitialised();

    public float SCPurchasableModifier => RemoteModifierIndex is long index and >= 0
        && VeyraServerSettings.Settings.SCPurchaseCostModifier is var modifiers && index < modifiers.Length ? modifiers[index] : 0;

    public int SCPurchasableModifierIndex => unchecked((int)(RemoteModifierIndex ?? 0));

    static long? RemoteModifierIndex =>
        Service.TryGet<IRemoteConfigService>()?.ConfigValues.TryGetValue("sc_purchasable_price_modifier_index", out var index) == true
            ? index.LongValue : null;

    /// <summary>The item with this id; failing that the first that fits, or null.</summary>
    /// <param name="ignoreHidden">Passes over hidden items, unless the filter has let exactly this one through.</param>
    public static ICatalogItem? GetCatalogItem(string? itemId, bool includeAbVariants = false, bool trim = true, bool ignoreHidden = false)
    {
        var lookup = Instance.catalogItemsLookup;
        if (itemId is null) return null;
        string id = trim ? itemId.Trim() : itemId;
        if (lookup.TryGetValue(id, out var exact)) return exact;
        var items = CatalogItems;
        for (int i = 0; i < items.Count; i++)
        {
            bool fits = includeAbVariants ? IsItemABVariantOfBundle(items[i].ItemId, id) : items[i].ItemId == id;
            if (fits && !(ignoreHidden && CatalogFilterService.IsItemHidden(items[i]))) return items[i];
        }
        return null;
    }

    /// <summary>Like <see cref="GetCatalogItem"/>, for an item that must exist.</summary>
    public static ICatalogItem GetCatalogItemForce(string? itemId, bool includeAbVariants = false, bool trim = true,
        bool ignoreHidden = false) =>
        itemId switch
        {
            null => throw new InvalidOperationException("itemID is null"),
            "" => throw new InvalidOperationException("itemID is empty"),
            _ => GetCatalogItem(itemId, includeAbVariants, trim, ignoreHidden)
                ?? throw new InvalidOperationException("Cannot find item ID " + itemId),
        };

    public ICatalogItem? GetCatalogItemLocal(string? itemId, bool includeAbVariants = false, bool trim = true) =>
        GetCatalogItem(itemId, includeAbVariants, trim);

    /// <summary>The current price, in the first currency that the item has a price in; without one, no currency and 0.</summary>
    public static (string Currency, int Amount) GetPrice(ICatalogItem? item)
    {
        if (item?.VirtualCurrencyPrices?.FirstOrDefault() is not { Key: { } currency, Value: var listed }) return ("", 0);
        float added = currency == Currency.CoinsCode ? Instance.SCPurchasableModifier * listed : 0;
        return (currency, Math.Max(0, (int)listed + (int)MathF.Round(added)));
    }

    public static bool IsItemABVariantOfBundle(string itemId, string baseItemID) => itemId.StartsWith(baseItemID, StringComparison.Ordinal);

    /// <summary>The id of the item of which this one is a variant.</summary>
    public static string SanitizeABFromItemId(string itemId) =>
        itemId is [.., '_', var letter] && char.IsAsciiLetter(letter) ? itemId[..^2] : itemId;

    /// <summary>Whether an offer may be shown now. Asking starts its countdown.</summary>
    public static bool IsItemViewable(string? itemId) => Service.Get<CatalogFilterService>().IsItemViewable(itemId, startViewTimer: true);

    /// <inheritdoc cref="IsItemViewable(string)"/>
    public static bool IsItemViewable(ICatalogItem item) => IsItemViewable(item.ItemId);

    /// <summary>The item's name; the id 0 if it has none.</summary>
    public static LocID GetItemLocId(ICatalogItem item, bool ignoreIfMissing = false)
    {
        if (item.CustomData.TryGetValue("loc_id", out var text)) return new LocID(text.ToString());
        if (!ignoreIfMissing) Log.Error(nameof(ServerService), $"Catalog item {item.ItemId} has no assigned loc id in custom data");
        return new LocID(0);
    }

    /// <summary>A hash that the server computes in the same way.</summary>
    public static int GetStableServerHash(string text)
    {
        int hash = 23;
        foreach (char unit in text) hash = unchecked(hash * 31 + unit);
        return hash;
    }
}
