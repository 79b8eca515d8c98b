using Backend.Client;
using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

/// <summary>An item of the server's catalogue. Rules may rewrite its custom data for a while; what was read is kept.</summary>
public sealed class BackendCatalogItem : ICatalogItem
{
    readonly OrderedDictionary<string, JToken> originalCustomData;

    /// <summary>The same map as the original until the first override.</summary>
    OrderedDictionary<string, JToken> customData;

    public BackendCatalogItem(CatalogItem _record)
    {
        (ItemId, ItemClass, Stacks) = (_record.ItemId, _record.ItemClass, _record.IsStackable);
        if (_record.Consumable is { } use)
        {
            UsagePeriod = use.UsagePeriod > 0 ? TimeSpan.FromSeconds(use.UsagePeriod.Value) : null;
            UsagePeriodGroup = use.UsagePeriodGroup;
            Consumable = use.UsagePeriod > 0 || use.UsageCount > 0;
        }
        VirtualCurrencyPrices = _record.VirtualCurrencyPrices;
        var units = (_record.Bundle?.BundledItems ?? []).CountBy(id => id);
        BundleItems = [.. units.Select(item => new BundledItem(item.Key, item.Value))];
        var amounts = _record.Bundle?.BundledVirtualCurrencies ?? [];
        BundleCurrencies = [.. amounts.Select(money => new BundledItem(money.Key, (int)money.Value))];
        customData = originalCustomData = ReadCustomData(_record.CustomData);
    }

    public string ItemId { get; }
    public string ItemClass { get; }
    public string? UsagePeriodGroup { get; }
    public bool Stacks { get; }
    public bool Consumable { get; }
    public TimeSpan? UsagePeriod { get; }
    public IReadOnlyDictionary<string, JToken> CustomData => customData;
    public IReadOnlyDictionary<string, uint>? VirtualCurrencyPrices { get; }
    public IReadOnlyList<BundledItem> BundleItems { get; }
    public IReadOnlyList<BundledItem> BundleCurrencies { get; }

    public void OverwriteCustomData(string _key, JToken? _token)
    {
        if (customData == originalCustomData) customData = new(originalCustomData);
        if (_token is null or { Type: JTokenType.Null }) customData.Remove(_key);
        else customData[_key] = _token;
    }

    public void ResetCustomDataOverrides() => customData = originalCustomData;

    public override string ToString() => ItemId;

    static OrderedDictionary<string, JToken> ReadCustomData(string? _text) =>
        string.IsNullOrWhiteSpace(_text) ? [] : Wire.Parse(_text).ToObject<OrderedDictionary<string, JToken>>(Wire.Serializer) ?? [];
}
