using Larkspur.GameFramework;
using Larkspur.Utilities;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

/// <summary>What an item's custom data say about where and when it is shown.</summary>
public static class ItemExtensions
{
    public static bool ShouldShowItemInHub(this ICatalogItem item) => item.IsOnUnlessSaid("showh");

    public static bool ShouldShowItemInShop(this ICatalogItem item) => item.IsOnUnlessSaid("shows");

    public static bool ShouldShowItemInPopup(this ICatalogItem item) => item.IsOnUnlessSaid("showp");

    /// <returns>Whether the key holds a number.</returns>
    public static bool GeneralPriority(this ICatalogItem item, string priorityKey, out float priority)
    {
        var value = item.CustomData.GetValueOrDefault(priorityKey);
        bool isNumber = value?.Type is JTokenType.Integer or JTokenType.Float;
        priority = isNumber ? (float)value! : 0;
        return isNumber;
    }

    public static bool GetPopupQueuePriority(this ICatalogItem item, out float priority) => item.GeneralPriority("prip", out priority);

    public static bool GetShopPriority(this ICatalogItem item, out float priority) => item.GeneralPriority("pris", out priority);

    public static bool GetShopPosition(this ICatalogItem item, out int shopPosition)
    {
        bool hasOne = item.GeneralPriority("poss", out float position);
        shopPosition = (int)position;
        return hasOne;
    }

    /// <summary>Asking counts as a view, and a limited offer's time starts with the first view.</summary>
    public static bool IsViewable(this ICatalogItem item) =>
        Service.Get<ServerService.CatalogFilterService>().IsItemViewable(item.ItemId, startViewTimer: true);

    static bool IsOnUnlessSaid(this ICatalogItem item, string key) =>
        !item.CustomData.TryGetValue(key, out var value) || JsonHelper.IsJTokenTrue(value);
}
