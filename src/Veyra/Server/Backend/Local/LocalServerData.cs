using Larkspur.Server;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Version = Larkspur.Server.Version;

namespace Veyra.Server;

/// <summary>
/// Describes a server's data as authored assets. The game itself always uses a real server, embedded or hosted; this is for building a back
/// end without one.
/// </summary>
public sealed class LocalServerData : SettingsAsset
{
    public sealed class CatalogVersion
    {
        public string Version = "";
        public List<LocalCatalogItem> Items = [];
    }

    public List<CatalogVersion> catalogVersions = [];
    public LocalTitleData? localTitleData;
    public LocalProxyScripts? localProxyScripts;

    public Dictionary<string, List<LocalCatalogItem>> CatalogItems => catalogVersions.ToDictionary(one => one.Version, one => one.Items);

    public Dictionary<Version, Dictionary<string, JToken>> TitleData =>
        (localTitleData.OrNull() ?? throw new InvalidOperationException("Local title data entry has not been set")).GetJSONData();

    public LocalProxyScripts LocalProxyScripts =>
        localProxyScripts.OrNull() ?? throw new InvalidOperationException("Local proxy scripts have not been set");
}

public sealed class LocalTitleData : SettingsAsset
{
    public VeyraServerSettings? serverSettings;

    /// <summary>The settings, as title data for every version.</summary>
    public Dictionary<Version, Dictionary<string, JToken>> GetJSONData()
    {
        var settings = serverSettings.OrNull() ?? throw new InvalidOperationException($"General settings has not been set on {Name}");
        return new() { [Version.Min] = new() { ["ServerSettings"] = JObject.FromObject(settings) } };
    }
}

/// <summary>An authored item. It doesn't support groups or overrides, so the catalogue's filter can't use it.</summary>
public sealed class LocalCatalogItem : SettingsAsset, ICatalogItem
{
    public sealed class CustomDataEntry
    {
        /// <summary>The value is JSON, as a string.</summary>
        public string Key = "", Value = "";
    }

    public sealed class VirtualCurrencyPrice
    {
        public string CurrencyCode = "";
        public int Cost;
    }

    public string? itemId, itemClass;
    public bool stacks = true, consumable = true;
    public int usagePeriodSeconds;

    /// <summary>Versions of the game, such as "2.0-2.9".</summary>
    public string? supportedVersions;

    public List<CustomDataEntry> customData = [];
    public List<VirtualCurrencyPrice> virtualCurrencyPrices = [];
    public List<BundledItem> bundleItems = [], bundleCurrencies = [];

    public string ItemCatalogVersion { get; set; } = "";

    public string ItemId => itemId ?? throw NotSet(nameof(itemId));
    public string ItemClass => itemClass ?? "";
    public string? UsagePeriodGroup => throw OnlyOnServer("usage period groups");
    public bool Stacks => stacks;
    public bool Consumable => consumable;
    public TimeSpan? UsagePeriod => consumable ? TimeSpan.FromSeconds(usagePeriodSeconds) : null;
    public DateTime? Expires => null;
    public IReadOnlyDictionary<string, JToken> CustomData =>
        field ??= customData.ToDictionary(one => one.Key, one => JToken.Parse(one.Value));

    public IReadOnlyDictionary<string, uint> VirtualCurrencyPrices =>
        field ??= virtualCurrencyPrices.ToDictionary(one => one.CurrencyCode, one => checked((uint)one.Cost));

    public IReadOnlyList<BundledItem> BundleItems => bundleItems;
    public IReadOnlyList<BundledItem> BundleCurrencies => bundleCurrencies;

    public VersionRange SupportedVersions =>
        string.IsNullOrWhiteSpace(supportedVersions) ? throw NotSet(nameof(supportedVersions)) : new(supportedVersions);

    public void OverwriteCustomData(string key, JToken? token) => throw OnlyOnServer("overrides");

    public void ResetCustomDataOverrides() => throw OnlyOnServer("overrides");

    /// <summary>An item authored on the device is a fixed description: it never expires, and no offer changes it.</summary>
    NotImplementedException OnlyOnServer(string what) => new($"{Name} is a local catalog item: only the server's have {what}.");

    InvalidOperationException NotSet(string field) => new($"{field} has not been set on local catalog item: {Name}");
}
