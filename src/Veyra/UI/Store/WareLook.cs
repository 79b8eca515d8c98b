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
        public void ShowOn(PriceTag _tag)
        {
            _tag.SetWords(Name);
            _tag.Show(Icon, Amount);
        }
    }

    /// <summary>The picture that its custom data name as "icon"; without one, that of its first thing.</summary>
    public static Sprite? Picture(ICatalogItem _item) => (string?)_item.CustomData.GetValueOrDefault("icon") is { } address
        ? ContentCatalogue.Load<Sprite>(address)
        : RewardImageSettings.Current.GetFirstRewardSprite(_item);

    /// <inheritdoc cref="Picture(ICatalogItem)"/>
    public static Sprite? Picture(string _itemId) => ServerService.GetCatalogItem(_itemId) is { } item ? Picture(item) : null;

    /// <summary>Credits, coins, then items. What is no bundle is its own one line.</summary>
    /// <param name="_times">2 for a pack that counts double.</param>
    public static List<Line> Lines(ICatalogItem _item, int _times = 1)
    {
        if (_item.ItemId == PiggyBankService.ProductId) return [Money(Currency.CoinTokensCode, PiggyBankService.CurrentAmount)];
        var currencies = _item.BundleCurrencies.OrderBy(money => money.Id != Currency.CoinTokensCode);
        List<Line> lines = [.. currencies.Select(money => Money(money.Id, money.Quantity * _times)), .. _item.BundleItems.Select(Thing)];
        return lines.Count > 0 ? lines : [new(Picture(_item), ServerService.GetItemLocId(_item), "1")];
    }

    public static void ShowPrice(PriceTag _tag, ICatalogItem _item)
    {
        if (_item.PriceInCents() is { } cents) _tag.Show(null, ListPrice(cents));
        else _tag.Show(Currency.CoinTokensCode, _item.PriceInCredits() ?? 0);
    }

    public static string ListPrice(int _cents) => Text(new("Store_ListPrice", [$"{_cents / 100}", $"{_cents % 100:00}"]));

    static Line Money(string _code, int _amount)
    {
        string name = _code == Currency.CoinTokensCode ? "Till_Credits" : "Till_Coins";
        return new(Service.Get<UIIconService>().GetCurrencyIcon(_code), name, $"{_amount}");
    }

    static Line Thing(BundledItem _thing)
    {
        var name = ServerService.GetItemLocId(ServerService.GetCatalogItemForce(_thing.Id));
        var look = RewardLook.OfItem(_thing.Id, _thing.Quantity) ?? new(null, _thing.Quantity);
        if (!look.IsTimed) return new(look.Sprite, name, $"{look.Amount}");
        return new(look.Sprite, name, Text(look.Amount % 60 == 0 ? new("Store_Hours", [$"{look.Amount / 60}"]) : look.Text));
    }

    static string Text(LocStruct _text) => LocManager.GetTextViaLocHashID(_text);
}
