using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Events;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.UI;

/// <summary>
/// The store: two gifts, a shelf of credit packs, and a shelf of bundles and things that credits buy. It opens over any screen.
/// </summary>
public sealed class PNL_Store : UIPanel_Validated
{
    /// <summary>Seconds between one item popping up and the next.</summary>
    const float PopUpSeconds = .04f;

    [Authored] UI_StoreGift dailyGift = null!, adGift = null!;
    [Authored] RectTransform upperShelf = null!;
    [Authored] UI_StoreShelf lowerShelf = null!;
    [Authored] UI_StoreWare wareTemplate = null!, bundleTemplate = null!;

    /// <summary>Each is made when its item is first on sale, and hidden when it no longer is.</summary>
    readonly Dictionary<string, UI_StoreWare> wares = [];

    static ServerService.CatalogFilterService Filter => Service.Get<ServerService.CatalogFilterService>();

    /// <summary>May be called while the store is closed, but still raises the event.</summary>
    public void UI_CloseStore()
    {
        EventManager.Fire(this, new StoreMenuClosedEvent());
        if (!IsPanelClosed) UI_ClosePopup_Cancel();
    }

    protected override void OnTurnOn()
    {
        // The level just won may have unlocked a bundle.
        Filter.OverrideCatalog();
        dailyGift.Refresh();
        adGift.Refresh();
        StockShelves();
        lowerShelf.ShowStart();
        Filter.RecordViewedItem(ServerService.CatalogFilterService.StoreViewedItemId);
        EventManager.Fire(this, new StoreMenuOpenedEvent());
        PNL_Currency.Borrow(this, new() { Coins = true, CoinTokens = true, Lives = true }, leavesCornerFree: true);
        Audio.Play("Store_DoorBell");
    }

    void StockShelves()
    {
        foreach (var ware in wares.Values) ware.Object.SetActive(false);
        var onSale = Wares.OnSaleInShop().ToLookup(item => item.IsCreditPack());
        Stock(upperShelf, onSale[true]);
        Stock(lowerShelf.Goods, onSale[false]);
    }

    void Stock(RectTransform shelf, IEnumerable<ICatalogItem> items)
    {
        foreach (var (place, item) in items.Index())
        {
            if (!wares.TryGetValue(item.ItemId, out var ware))
            {
                var template = item.IsBundle() ? bundleTemplate : wareTemplate;
                ware = wares[item.ItemId] = template.Object.Instantiate(shelf.Object).GetComponent<UI_StoreWare>()!;
                ware.Expired += StockShelves;
            }
            ware.Transform.SetAsLastSibling();
            ware.Object.SetActive(true);
            ware.Show(item);
            ware.PopUp(PopUpSeconds * (place + 2));
        }
    }
}

/// <summary>A shelf that scrolls sideways if not everything fits, with an arrow on each side that has more.</summary>
public sealed class UI_StoreShelf : Component
{
    const float MoveSeconds = .3f, MoveDistance = 440;

    [Authored] SceneObject moreLeft = null!, moreRight = null!;

    public RectTransform Goods => GetComponent<ScrollView>()!.Content;

    /// <summary>How far it can be scrolled.</summary>
    float Overhang => Goods.Size.X - Object.Rect!.Size.X;

    public void ShowStart() => Goods.AnchoredPosition = default;

    /// <param name="direction">-1 or 1.</param>
    public void UI_Move(int direction)
    {
        float end = Math.Clamp(Goods.AnchoredPosition.X - direction * MoveDistance, -Overhang, 0);
        Goods.TweenAnchoredPosition(new(end, 0), MoveSeconds).WithUnscaledTime();
    }

    protected override void LateUpdate()
    {
        Goods.SetSize(0, Math.Max(Goods.Object.GetComponent<LayoutGroup>()!.GetWish(0).Min, Object.Rect!.Size.X));
        float scrolled = -Goods.AnchoredPosition.X;
        moreLeft.SetActive(Overhang > 1 && scrolled > 1);
        moreRight.SetActive(Overhang > 1 && scrolled < Overhang - 1);
    }
}
