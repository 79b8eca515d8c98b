using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.UI;

/// <summary>A popup that shows the till's slip for an item, and asks whether to take it.</summary>
public abstract class TillPopup : UIPanel_Validated
{
    /// <summary>Opens over whatever offers the item, popups included.</summary>
    public async Task<bool> Ask(ICatalogItem item)
    {
        var answer = OnPopupShown(_ => GetComponent<UI_TillSlip>()!.Print(item)).ShowPopupOnTopAsync();
        return await answer == PopupResult_Confirm;
    }
}

/// <summary>The purchase sheet, in place of a platform's store. Nothing is charged.</summary>
public sealed class PNL_Popup_Purchase : TillPopup;

/// <summary>Confirms a purchase for credits.</summary>
public sealed class UI_Popup_PurchaseWithGameCurrency : TillPopup;

/// <summary>The slip itself: a picture, a line for each thing, and the price.</summary>
public sealed class UI_TillSlip : Component
{
    const float TearSeconds = .2f, TearHeight = 700, TearDegrees = -9;

    [Authored] RectTransform stage = null!, slip = null!, lines = null!;
    [Authored] Image picture = null!;
    [Authored] PriceTag lineTemplate = null!, price = null!;

    readonly List<PriceTag> printed = [];
    float heightWithoutLines;
    Tween tearing;

    protected override void Awake() => heightWithoutLines = stage.Size.Y;

    public void Print(ICatalogItem item)
    {
        tearing.Kill();
        Tear(0);
        var things = WareLook.Lines(item, Service.Get<IStoreService>().WouldCountDouble(item) ? 2 : 1);
        while (printed.Count < things.Count) printed.Add(lineTemplate.Object.Instantiate(lines.Object).GetComponent<PriceTag>()!);
        foreach (var (index, line) in printed.Index())
        {
            line.Object.SetActive(index < things.Count);
            if (index < things.Count) things[index].ShowOn(line);
        }
        stage.SetSize(1, heightWithoutLines + things.Count * printed[0].Object.Rect!.Size.Y);
        picture.Sprite = WareLook.Picture(item);
        WareLook.ShowPrice(price, item);
        Audio.Play("Store_TillPrint");
    }

    public void UI_Take()
    {
        tearing = Tween.To(() => 0f, Tear, 1, TearSeconds).WithEase(Ease.InQuad).WithUnscaledTime().WithOwner(this);
        Audio.Play("Store_TillTear");
        GetComponent<UIPanel>()!.UI_ClosePopup_Confirm();
    }

    void Tear(float share) => (slip.AnchoredPosition, slip.LocalAngles) = (new(0, share * TearHeight), new(0, 0, share * TearDegrees));
}
