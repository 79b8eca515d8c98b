using Larkspur.GameFramework;
using Larkspur.Utilities;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

/// <summary>What an item's custom data say about where and when it is shown.</summary>
public static class ItemExtensions
{
    public static bool ShouldShowItemInHub(this ICatalogItem _item) => _item.IsOnUnlessSaid("showh");

    public static bool ShouldShowItemInShop(this ICatalogItem _item) => _item.IsOnUnlessSaid("shows");

    public static bool ShouldShowItemInPopup(this ICatalogItem _item) => _item.IsOnUnlessSaid("showp");

    /// <returns>Whether the key holds a number.</returns>
    public static bool GeneralPriority(this ICatalogItem _item, string _priorityKey, out float _priority)
    {
        var value = _item.CustomData.GetValueOrDefault(_priorityKey);
        bool isNumber = value?.Type is JTokenType.Integer or JTokenType.Float;
        _priority = isNumber ? (float)value! : 0;
        return isNumber;
    }

    public static bool GetPopupQueuePriority(this ICatalogItem _item, out float _priority) => _item.GeneralPriority("prip", out _priority);

    public static bool GetShopPriority(this ICatalogItem _item, out float _priority) => _item.GeneralPriority("pris", out _priority);

    public static bool GetShopPosition(this ICatalogItem _item, out int _position)
    {
        bool hasOne = _item.GeneralPriority("poss", out float position);
        _position = (int)position;
        return hasOne;
    }

    /// <summary>Asking counts as a view: an item that is on offer for a while has that while from the first time on.</summary>
    public static bool IsViewable(this ICatalogItem _item) =>
        Service.Get<ServerService.CatalogFilterService>().IsItemViewable(_item.ItemId, _startViewTimer: true);

    static bool IsOnUnlessSaid(this ICatalogItem _item, string _key) =>
        !_item.CustomData.TryGetValue(_key, out var value) || JsonHelper.IsJTokenTrue(value);
}
