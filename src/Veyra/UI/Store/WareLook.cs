using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.UI;

/// <summary>How the store shows an item of the catalogue: its picture, its price, and what is in it.</summary>
public static class WareLook
{
    /// <summary>One thing that a purchase brings.</summary>
    public sealed record Line(Sprite? Icon, LocID Name, string Amount)
    {
        public void ShowOn(PriceTag tag)
        {
            tag.SetWords(Name);
            tag.Show(Icon, Amount);
        }
    }

    /// <summary>The picture that its custom data names as "icon", or else that of its first reward.</summary>
    public static Sprite? Picture(ICatalogItem item) => (string?)item.CustomData.GetValueOrDefault("icon") is { } address
        ? ContentCatalogue.Load<Sprite>(address)
        : RewardImageSettings.Current.GetFirstRewardSprite(item);

    /// <inheritdoc cref="Picture(ICatalogItem)"/>
    public static Sprite? Picture(string itemId) => ServerService.GetCatalogItem(itemId) is { } item ? Picture(item) : null;

    /// <summary>Credits, coins, then items. An item that isn't a bundle has one line for itself.</summary>
    /// <param name="times">2 for a pack that counts double.</param>
    public static List<Line> Lines(ICatalogItem item, int times = 1)
    {
        if (item.ItemId == PiggyBankService.ProductId) return [Money(Currency.CoinTokensCode, PiggyBankService.CurrentAmount)];
        var currencies = item.BundleCurrencies.OrderBy(money => money.Id != Currency.CoinTokensCode);
        List<Line> lines = [.. currencies.Select(money => Money(money.Id, money.Quantity * times)), .. item.BundleItems.Select(Thing)];
        return lines.Count > 0 ? lines : [new(Picture(item), ServerService.GetItemLocId(item), "1")];
    }

    public static void ShowPrice(PriceTag tag, ICatalogItem item)
    {
        if (item.PriceInCents() is { } cents) tag.Show(null, ListPrice(cents));
        else tag.Show(Currency.CoinTokensCode, item.PriceInCredits() ?? 0);
    }

    public static string ListPrice(int cents) => Text(new("Store_ListPrice", [$"{cents / 100}", $"{cents % 100:00}"]));

    static Line Money(string code, int amount)
    {
        string name = code == Currency.CoinTokensCode ? "Till_Credits" : "Till_Coins";
        return new(Service.Get<UIIconService>().GetCurrencyIcon(code), name, $"{amount}");
    }

    static Line Thing(BundledItem thing)
    {
        var name = ServerService.GetItemLocId(ServerService.GetCatalogItemForce(thing.Id));
        var look = RewardLook.OfItem(thing.Id, thing.Quantity) ?? new(null, thing.Quantity);
        if (!look.IsTimed) return new(look.Sprite, name, $"{look.Amount}");
        return new(look.Sprite, name, Text(look.Amount % 60 == 0 ? new("Store_Hours", [$"{look.Amount / 60}"]) : look.Text));
    }

    static string Text(LocStruct text) => LocManager.GetTextViaLocHashID(text);
}
