using Veyra.Server;

namespace Veyra.Store;

/// <summary>What the store reads from an item of the catalogue.</summary>
public static class Wares
{
    public static bool IsCreditPack(this ICatalogItem item) => item.ItemClass == "coinpack";

    /// <summary>Whether it is one of the items that are bought once, and have their own popup.</summary>
    public static bool IsBundle(this ICatalogItem item) => item.ItemClass == "bundle";

    /// <summary>
    /// The items that have a position in the shop and can be bought now, by priority, then by position. Asking starts a bundle's time.
    /// </summary>
    public static IEnumerable<ICatalogItem> OnSaleInShop() => ServerService.CatalogItems
        .Where(item => item.GetShopPosition(out _) && item.ShouldShowItemInShop())
        .Where(item => !ServerService.User.OwnsItem(item) && item.IsViewable())
        .OrderByDescending(item => item.GetShopPriority(out float priority) ? priority : 0)
        .ThenBy(item => item.GetShopPosition(out int position) ? position : 0);

    /// <summary>The list price; null if the item isn't sold for real money.</summary>
    public static int? PriceInCents(this ICatalogItem item) => (int?)item.CustomData.GetValueOrDefault("price_cents");

    /// <summary>Null if the item isn't sold for credits.</summary>
    public static int? PriceInCredits(this ICatalogItem item) =>
        item.VirtualCurrencyPrices?.TryGetValue(Currency.CoinTokensCode, out uint price) == true ? (int)price : null;
}
