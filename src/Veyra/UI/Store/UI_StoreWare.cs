using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.UI;

/// <summary>An item on sale, on a shelf or in a small ad. Pressing it anywhere starts the purchase.</summary>
public sealed class UI_StoreWare : Component, IPointerHoverHandler, IPointerClickHandler
{
    const float LiftHeight = 8, LiftSeconds = .12f, PopUpSeconds = .26f, StampSeconds = .14f;

    [Authored] Image picture = null!;
    [Authored] RectTransform lifted = null!;
    [Authored] PriceTag price = null!;

    // Each template has only the parts that suit what it sells.
    [Authored] UILocLabelBase? title;
    [Authored] PriceTag? amount;
    [Authored] UI_BundleContents? contents;
    [Authored] UI_TimerDisplay? timer;
    [Authored] Transform? postmark;

    /// <summary>Crossed out above the amount, while a pack counts double.</summary>
    [Authored] Label? usualAmount;

    ICatalogItem? item;
    Tween lifting;

    public event Action? Bought;

    /// <summary>Raised if its sale ends while it is shown.</summary>
    public event Action? Expired;

    static IStoreService Store => Service.Get<IStoreService>();

    bool IsOnSale => price.Object.ActiveSelf;

    public void Show(ICatalogItem item, bool isBought = false)
    {
        this.item = item;
        picture.Sprite = WareLook.Picture(item);
        title.OrNull()?.Set(ServerService.GetItemLocId(item));
        contents.OrNull()?.Show(item);
        WareLook.ShowPrice(price, item);
        price.Object.SetActive(!isBought);
        postmark.OrNull()?.Object.SetActive(isBought);
        lifted.AnchoredPosition = default;
        if (amount != null) ShowAmount(item, amount);
        if (timer != null) ShowTimeLeft(item, timer);
    }

    public void PopUp(float delay)
    {
        picture.Transform.LocalScale = Vector3.Zero;
        picture.Transform.TweenScale(1, PopUpSeconds).WithEase(Ease.OutBack).WithDelay(delay).WithUnscaledTime();
    }

    /// <summary>Shows it as bought, with a postmark that drops onto it.</summary>
    public void Stamp()
    {
        Show(item!, isBought: true);
        postmark!.LocalScale = new(1.6f, 1.6f, 1);
        postmark.TweenScale(1, StampSeconds).WithEase(Ease.InQuad).WithUnscaledTime();
        Audio.Play("Store_Postmark");
    }

    public void UI_Buy() => Buy().Forget();

    public void OnPointerClick(PointerEvent pointer)
    {
        if (IsOnSale) price.GetComponent<Button>()!.Click();
    }

    public void OnPointerEnter(PointerEvent pointer) => Lift(IsOnSale ? LiftHeight : 0);

    public void OnPointerExit(PointerEvent pointer) => Lift(0);

    async Task Buy()
    {
        if (item != null && await Store.Purchase(item.ItemId)) Bought?.Invoke();
    }

    void ShowAmount(ICatalogItem item, PriceTag tag)
    {
        bool countsDouble = Store.WouldCountDouble(item);
        WareLook.Lines(item, countsDouble ? 2 : 1)[0].ShowOn(tag);
        usualAmount!.Object.SetActive(countsDouble);
        usualAmount.Text = WareLook.Lines(item)[0].Amount;
    }

    void ShowTimeLeft(ICatalogItem item, UI_TimerDisplay timer)
    {
        var end = Service.Get<ServerService.CatalogFilterService>().GetItemExpiryTime(item.ItemId, startViewTimer: true);
        bool hasEnd = end > ServerService.ServerTimeUTCNow;
        timer.Object.SetActive(hasEnd);
        timer.SetCompleteCallback(() => Expired?.Invoke());
        if (hasEnd) timer.SetEndTime(end);
    }

    void Lift(float height)
    {
        lifting.Kill();
        lifting = lifted.TweenAnchoredPosition(new(0, height), LiftSeconds).WithUnscaledTime();
    }
}

/// <summary>
/// The contents of a bundle: a line for each item or, if there are more items than lines, its money and a row of its boosters.
/// </summary>
public sealed class UI_BundleContents : Component
{
    [Authored] List<PriceTag> lines = [];

    /// <summary>Smaller lines for the money, where the usual ones leave no room for the row.</summary>
    [Authored] List<PriceTag> linesAboveBoosters = [];

    [Authored] UI_BoosterPackDisplay boosters = null!;
    [Authored] UILocLabelBase eachLabel = null!;

    public void Show(ICatalogItem bundle)
    {
        var things = WareLook.Lines(bundle);
        bool needsRow = things.Count > lines.Count;
        foreach (var line in lines.Concat(linesAboveBoosters)) line.Object.SetActive(false);
        var used = needsRow && linesAboveBoosters.Count > 0 ? linesAboveBoosters : lines;
        foreach (var (thing, line) in things.Take(needsRow ? bundle.BundleCurrencies.Count : things.Count).Zip(used))
        {
            line.Object.SetActive(true);
            thing.ShowOn(line);
        }
        boosters.Object.SetActive(needsRow);
        if (!needsRow) return;
        boosters.Setup(bundle.ItemId);
        var (id, quantity) = bundle.BundleItems[0];
        if (RewardLook.OfItem(id, quantity) is { IsTimed: true } look) eachLabel.Set("Store_MinutesOfEach", [$"{look.Amount}"]);
    }
}
