using Veyra.Server;

namespace Veyra.Store;

/// <summary>What the store reads from an item of the catalogue.</summary>
public static class Wares
{
    public static bool IsCreditPack(this ICatalogItem _item) => _item.ItemClass == "coinpack";

    /// <summary>Its list price; null for what isn't sold for money.</summary>
    public static int? PriceInCents(this ICatalogItem _item) => (int?)_item.CustomData.GetValueOrDefault("price_cents");

    /// <summary>Null for what isn't sold for credits.</summary>
    public static int? PriceInCredits(this ICatalogItem _item) =>
        _item.VirtualCurrencyPrices?.TryGetValue(Currency.CoinTokensCode, out uint price) == true ? (int)price : null;
}
