using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Logging;
using Veyra.Core;

namespace Veyra.Server;

// Looking items up. An A/B variant of an item has that item's id with "_" and a letter after it.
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
    /// <param name="_ignoreHidden">Passes over hidden items, unless the filter has let exactly this one through.</param>
    public static ICatalogItem? GetCatalogItem(string? _itemId, bool _includeAbVariants = false, bool _trim = true,
        bool _ignoreHidden = false)
    {
        var lookup = Instance.catalogItemsLookup;
        if (_itemId is null) return null;
        string id = _trim ? _itemId.Trim() : _itemId;
        if (lookup.TryGetValue(id, out var exact)) return exact;
        var items = CatalogItems;
        for (int i = 0; i < items.Count; i++)
        {
            bool fits = _includeAbVariants ? IsItemABVariantOfBundle(items[i].ItemId, id) : items[i].ItemId == id;
            if (fits && !(_ignoreHidden && CatalogFilterService.IsItemHidden(items[i]))) return items[i];
        }
        return null;
    }

    /// <summary>The same for an item that has to be there.</summary>
    public static ICatalogItem GetCatalogItemForce(string? _itemId, bool _includeAbVariants = false, bool _trim = true,
        bool _ignoreHidden = false) =>
        _itemId switch
        {
            null => throw new InvalidOperationException("itemID is null"),
            "" => throw new InvalidOperationException("itemID is empty"),
            _ => GetCatalogItem(_itemId, _includeAbVariants, _trim, _ignoreHidden)
                ?? throw new InvalidOperationException("Cannot find item ID " + _itemId),
        };

    public ICatalogItem? GetCatalogItemLocal(string? _itemId, bool _includeAbVariants = false, bool _trim = true) =>
        GetCatalogItem(_itemId, _includeAbVariants, _trim);

    /// <summary>What an item costs now, in the first currency in which it has a price. Without one it costs nothing, in no currency.</summary>
    public static (string Currency, int Amount) GetPrice(ICatalogItem? _item)
    {
        if (_item?.VirtualCurrencyPrices?.FirstOrDefault() is not { Key: { } currency, Value: var listed }) return ("", 0);
        float added = currency == Currency.CoinsCode ? Instance.SCPurchasableModifier * listed : 0;
        return (currency, Math.Max(0, (int)listed + (int)MathF.Round(added)));
    }

    public static bool IsItemABVariantOfBundle(string _itemId, string _baseItemID) =>
        _itemId.StartsWith(_baseItemID, StringComparison.Ordinal);

    /// <summary>The id of the item of which this one is a variant.</summary>
    public static string SanitizeABFromItemId(string _itemId) =>
        _itemId is [.., '_', var letter] && char.IsAsciiLetter(letter) ? _itemId[..^2] : _itemId;

    /// <summary>Whether an offer may be shown now. Asking starts its time.</summary>
    public static bool IsItemViewable(string? _itemId) =>
        Service.Get<CatalogFilterService>().IsItemViewable(_itemId, _startViewTimer: true);

    /// <inheritdoc cref="IsItemViewable(string)"/>
    public static bool IsItemViewable(ICatalogItem _item) => IsItemViewable(_item.ItemId);

    /// <summary>The item's name; the id 0 if it has none.</summary>
    public static LocID GetItemLocId(ICatalogItem _item, bool _ignoreIfMissing = false)
    {
        if (_item.CustomData.TryGetValue("loc_id", out var text)) return new LocID(text.ToString());
        if (!_ignoreIfMissing) Log.Error(nameof(ServerService), $"Catalog item {_item.ItemId} has no assigned loc id in custom data");
        return new LocID(0);
    }

    /// <summary>A hash that the server computes in the same way.</summary>
    public static int GetStableServerHash(string _text)
    {
        int hash = 23;
        foreach (char unit in _text) hash = unchecked(hash * 31 + unit);
        return hash;
    }
}
