using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Match3;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>The pictures that represent rewards.</summary>
public interface IRewardImageSettings
{
    /// <summary>Null if the bundle has no such entry, or the entry has no picture.</summary>
    Sprite? GetBundleItemSprite(ICatalogItem? catalogItem, int index);

    /// <summary>Only boosters and endless hearts have one; otherwise null.</summary>
    Sprite? GetItemSprite(ICatalogItem catalogItem);

    /// <summary>Null if the bundle has no such entry.</summary>
    /// <param name="multipleSprite">Whether to show a heap instead of a single piece.</param>
    Sprite? GetBundleCashSprite(ICatalogItem? catalogItem, int index, bool multipleSprite = false);

    /// <param name="multipleSprite">Whether to show a heap instead of a single piece.</param>
    Sprite? GetBundleCashSprite(string? currencyId, bool multipleSprite = false);

    Sprite GetBoosterItemSprite(BoosterType boosterType);

    /// <param name="fashionBoostLevel">Wins in a row.</param>
    Sprite GetFashionBoostSprite(int fashionBoostLevel);

    Sprite GetChestSprite();
}

/// <inheritdoc cref="IRewardImageSettings"/>
public sealed class RewardImageSettings : SettingsAsset, IRewardImageSettings
{
    public const string boosterStartName = "booster", infiniteLivesItemClass = UserLives.InfiniteLivesItemClass;

    /// <summary>A picture, and the smallest amount that it stands for.</summary>
    public sealed class Heap
    {
        public int From;
        public Sprite Sprite = null!;
    }

    [Authored] Sprite boosterSpriteHoming = null!, boosterSpriteRocketVertical = null!, boosterSpriteBomb = null!;
    [Authored] Sprite boosterSpriteRainbowBlaster = null!, boosterSpriteStapler = null!, boosterSpriteSpiralBomb = null!;
    [Authored] Sprite boosterSpriteWildcard = null!, infiniteLivesSprite = null!, chestSprite = null!;
    [Authored] Sprite cashSprite = null!, multipleCashSprite = null!, creditSprite = null!, multipleCreditSprite = null!;
    [Authored] Sprite fashionBoost1 = null!, fashionBoost2 = null!, fashionBoost3 = null!;

    /// <summary>By currency, the smallest first.</summary>
    [Authored] Dictionary<string, List<Heap>> heaps = [];

    /// <summary>The running game's settings.</summary>
    public static RewardImageSettings Current => Service.Get<Match3BoosterService>().RewardImages;

    public Sprite? GetBundleItemSprite(ICatalogItem? catalogItem, int index) =>
        catalogItem is not null && index < catalogItem.BundleItems.Count ? GetItemSprite(catalogItem.BundleItems[index].Id) : null;

    public Sprite? GetItemSprite(ICatalogItem catalogItem) => GetItemSprite(catalogItem.ItemId);

    /// <inheritdoc cref="IRewardImageSettings.GetItemSprite"/>
    public Sprite? GetItemSprite(string itemId)
    {
        if (itemId.StartsWith(boosterStartName, StringComparison.Ordinal))
            return GetBoosterItemSprite(Match3BoosterService.GetBoosterItemType(itemId));
        var item = ServerService.GetCatalogItem(itemId);
        return item is { UsagePeriod: not null, ItemClass: infiniteLivesItemClass } ? infiniteLivesSprite : null;
    }

    public Sprite? GetBundleCashSprite(ICatalogItem? catalogItem, int index, bool multipleSprite = false)
    {
        if (catalogItem is null || index >= catalogItem.BundleCurrencies.Count) return null;
        string id = catalogItem.BundleCurrencies[index].Id;
        return FindCashSprite(id, multipleSprite) ?? throw new InvalidOperationException($"Bundle not found. {id}");
    }

    public Sprite? GetBundleCashSprite(string? currencyId, bool multipleSprite = false) =>
        FindCashSprite(currencyId, multipleSprite) ?? throw new InvalidOperationException($"Cash ID not found. {currencyId}");

    /// <summary>The picture that represents a bundle: that of its first item, or else of its first currency.</summary>
    public Sprite? GetFirstRewardSprite(ICatalogItem? bundle) => GetBundleItemSprite(bundle, 0) ?? GetBundleCashSprite(bundle, 0, true);

    /// <summary>A heap that grows with the amount; null for currencies that don't come in heaps.</summary>
    public Sprite? GetHeapSprite(string currencyId, int amount) =>
        heaps.GetValueOrDefault(currencyId)?.FindLast(heap => heap.From <= amount)?.Sprite;

    public Sprite GetBoosterItemSprite(BoosterType boosterType) => boosterType switch
    {
        BoosterType.Homing => boosterSpriteHoming,
        BoosterType.Rocket => boosterSpriteRocketVertical,
        BoosterType.Bomb => boosterSpriteBomb,
        BoosterType.Rainbow => boosterSpriteRainbowBlaster,
        BoosterType.Stapler => boosterSpriteStapler,
        BoosterType.SpiralBomb => boosterSpriteSpiralBomb,
        BoosterType.Wildcard => boosterSpriteWildcard,
        _ => throw new InvalidOperationException($"Invalid booster item: {boosterType}"),
    };

    public Sprite GetFashionBoostSprite(int fashionBoostLevel) => fashionBoostLevel switch
    {
        >= 3 => fashionBoost3,
        2 => fashionBoost2,
        1 => fashionBoost1,
        _ => throw new InvalidOperationException($"Invalid fashion boost level: {fashionBoostLevel}"),
    };

    public Sprite GetChestSprite() => chestSprite;

    Sprite? FindCashSprite(string? currencyId, bool isMultiple) => currencyId switch
    {
        Currency.CoinsCode => isMultiple ? multipleCashSprite : cashSprite,
        Currency.CoinTokensCode => isMultiple ? multipleCreditSprite : creditSprite,
        _ => null,
    };
}
