using System.Globalization;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>How an amount of something is shown: a picture, and a number or a time.</summary>
/// <param name="Amount">Pieces, or minutes where <paramref name="IsTimed"/>.</param>
public readonly record struct RewardLook(Sprite? Sprite, int Amount, bool IsTimed = false, bool IsHearts = false)
{
    static readonly LocID minutesText = "#-1524443581", plainText = "Reward_Amount";

    public LocStruct Text => new(IsTimed ? minutesText : plainText, [Amount.ToString(CultureInfo.InvariantCulture)]);

    /// <summary>"x 3", for a number on its own below its picture; a time stays as it is.</summary>
    public LocStruct CountText => IsTimed ? Text : new(new LocID("Reward_Count"), [Amount.ToString(CultureInfo.InvariantCulture)]);

    /// <summary>Large enough for a card: coins and credits come in heaps.</summary>
    public static RewardLook OfCurrency(string code, int amount) =>
        new(RewardImageSettings.Current.GetHeapSprite(code, amount) ?? Service.Get<UIIconService>().GetCurrencyIcon(code), amount);

    /// <summary>A booster, a timed one or endless hearts; null for other items, and for those missing from the catalogue.</summary>
    public static RewardLook? OfItem(string itemId, int quantity)
    {
        if (ServerService.GetCatalogItem(itemId) is not { } item) return null;
        if (RewardImageSettings.Current.GetItemSprite(item) is not { } sprite) return null;
        if (item.UsagePeriod is not { } period) return new(sprite, quantity);
        bool isHearts = item.ItemClass == RewardImageSettings.infiniteLivesItemClass;
        return new(sprite, quantity * (int)period.TotalMinutes, IsTimed: true, isHearts);
    }
}
