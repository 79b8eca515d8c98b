using System.Globalization;
using Larkspur.Events;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.Utilities;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>Sells boosters for credits: one before a level, or a pack of three during it. In a booster's lesson it is free.</summary>
public sealed class PNL_Popup_BoosterBuy : UIPanel_Popup
{
    static readonly LocID buyText = "#-1180547814", buyManyText = "#-1430401086";

    [Authored] Image boosterIcon = null!;
    [Authored] UILocLabelBase headerText = null!, bodyText = null!;
    [Authored] PriceTag btnDefaultContent = null!;
    [Authored] SceneObject btnFreeContent = null!, closeButton = null!;

    /// <summary>A new one each time the popup opens: a purchase that outlasts its offer neither blocks nor answers the next one.</summary>
    PressGuard guard = new();

    BoosterType boosterType;
    ICatalogItem ware = null!;
    int buyQuantity, boosterCost;

    public static PNL_Popup_BoosterBuy Instance => Panels.GetPanel<PNL_Popup_BoosterBuy>();

    static bool IsLesson => Lessons.ActiveFTUE is FTUESectionId.Match3_Boosters or FTUESectionId.Match3_StaplerBooster;

    public PNL_Popup_BoosterBuy SetBoosterItem(BoosterType type, int quantity) =>
        Offer(type, BoosterService.GetSingularBoosterItem(type), quantity, pieces: quantity);

    public PNL_Popup_BoosterBuy SetBoosterBundle(BoosterType type)
    {
        var bundle = BoosterService.GetBoosterBundleItem(type);
        return Offer(type, bundle, 1, pieces: bundle.BundleItems.Count > 0 ? bundle.BundleItems[0].Quantity : 1);
    }

    /// <summary>Shows the popup. Returns "Confirm" once the player has the booster, and otherwise "Cancel".</summary>
    public Task<string> Ask() => ShowPopupOnTopAsync();

    public void UI_PurchaseButtonClicked() => guard.Run(Purchase);

    public void UI_CloseBoosterPopup() => guard.IfIdle(UI_ClosePopup_Cancel);

    protected override void OnTurnOn()
    {
        guard = new();
        PNL_Currency.Borrow(this, new() { Coins = true, CoinTokens = true, PlusIconsShowing = true });
        btnFreeContent.SetActive(IsLesson);
        btnDefaultContent.Object.SetActive(!IsLesson);
        closeButton.SetActive(!IsLesson);
    }

    static (LocID Name, LocID Effect) Describe(BoosterType type) => type switch
    {
        BoosterType.Wildcard => ("#-198797543", "#575230646"),
        BoosterType.SpiralBomb => ("#-958812910", "#1597826345"),
        BoosterType.Stapler => ("#-884252725", "#-1921494002"),
        _ => ($"Booster_{type}", $"Booster_{type}_Effect"),
    };

    PNL_Popup_BoosterBuy Offer(BoosterType type, ICatalogItem item, int quantity, int pieces)
    {
        (boosterType, ware, buyQuantity) = (type, item, quantity);
        boosterCost = quantity * (int)item.VirtualCurrencyPrices![Currency.CoinTokensCode];
        var (name, effect) = Describe(type);
        headerText.Set(name);
        bodyText.Set(effect);
        boosterIcon.Sprite = BoosterService.GetBoosterIcon(type);
        btnDefaultContent.Show(Currency.CoinTokensCode, boosterCost);
        btnDefaultContent.SetWords(pieces > 1 ? buyManyText : buyText, pieces.ToString(CultureInfo.InvariantCulture));
        return this;
    }

    async Task Purchase()
    {
        if (!IsLesson && LevelFlow.SpendableCredits < boosterCost)
        {
            Panels.Show(UIPanelIds.Store);
            await Panels.WaitPanelDisabled(UIPanelIds.Store);
            return;
        }
        var (offer, isSold) = (guard, false);
        try { isSold = await (IsLesson ? TakePresent() : Pay()); }
        catch (Exception error) { EngineLog.Exception(error, this); }
        if (offer == guard) UI_ClosePopup_Custom(isSold ? PopupResult_Confirm : PopupResult_Cancel);
    }

    async Task<bool> Pay()
    {
        string id = ware.ItemId;
        if (!await AsyncCall.TryOrSay(Player.PurchaseItemAsync(ware, null, buyQuantity), "Till_SoldOut")) return false;
        EventManager.Fire(this, new BoosterPurchasedEvent { BoosterId = id });
        return true;
    }

    async Task<bool> TakePresent()
    {
        Dictionary<string, object?> arguments = new()
        {
            ["ftueId"] = (int)Lessons.ActiveFTUE!,
            ["itemId"] = BoosterService.GetSingularBoosterItemID(boosterType),
            ["catalogVersion"] = ServerService.Server.CatalogVersion,
        };
        await AsyncCall.TrySaveProgress(() => Player.RunGenericUpdateServerScript("Entity-GrantFTUEItem", arguments));
        return true;
    }
}
