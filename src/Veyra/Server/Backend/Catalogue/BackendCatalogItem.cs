using Backend.Client;
using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

/// <summary>An item in the server's catalogue. Rules can override its custom data for a while; the original is kept.</summary>
public sealed class BackendCatalogItem : ICatalogItem
{
    readonly OrderedDictionary<string, JToken> originalCustomData;

    /// <summary>The same map as the original until the first override.</summary>
    OrderedDictionary<string, JToken> customData;

    public BackendCatalogItem(CatalogItem record)
    {
        (ItemId, ItemClass, Stacks) = (record.ItemId, record.ItemClass, record.IsStackable);
        if (record.Consumable is { } use)
        {
            UsagePeriod = use.UsagePeriod > 0 ? TimeSpan.FromSeconds(use.UsagePeriod.Value) : null;
            UsagePeriodGroup = use.UsagePeriodGroup;
            Consumable = use.UsagePeriod > 0 || use.UsageCount > 0;
        }
        VirtualCurrencyPrices = record.VirtualCurrencyPrices;
        var units = (record.Bundle?.BundledItems ?? []).CountBy(id => id);
        BundleItems = [.. units.Select(item => new BundledItem(item.Key, item.Value))];
        var amounts = record.Bundle?.BundledVirtualCurrencies ?? [];
        BundleCurrencies = [.. amounts.Select(money => new BundledItem(money.Key, (int)money.Value))];
        customData = originalCustomData = ReadCustomData(record.CustomData);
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

    public void OverwriteCustomData(string key, JToken? token)
    {
        if (customData == originalCustomData) customData = new(originalCustomData);
        if (token is null or { Type: JTokenType.Null }) customData.Remove(key);
        else customData[key] = token;
    }

    public void ResetCustomDataOverrides() => customData = originalCustomData;

    public override string ToString() => ItemId;

    static OrderedDictionary<string, JToken> ReadCustomData(string? text) =>
        string.IsNullOrWhiteSpace(text) ? [] : Wire.Parse(text).ToObject<OrderedDictionary<string, JToken>>(Wire.Serializer) ?? [];
}
