using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.LiveEvents;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.UI;

/// <summary>A short notice about the season pass. In its text, [0] is the number of prizes that first class would bring at once.</summary>
public class PNL_SeasonPassNotice : UIPanel_Popup_Validated
{
    [Authored] UILocLabelBase body = null!;

    protected static ProgressionEventService Events => Service.Get<ProgressionEventService>();

    public void UI_OpenPass()
    {
        UI_ClosePopup_Confirm();
        Events.TryOpenEventPopup(ProgressionEventService.SeasonPass, "NewEventAutoOpen", "PopupSelf").Forget();
    }

    public void UI_OfferPremium()
    {
        UI_ClosePopup_Confirm();
        UIPanelService.GetPanel<PNL_SeasonPassIntroPurchase>().Open(PanelId.ToString());
    }

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        body.SetSubstituteStrings($"{Events.SeasonPassChestData.PotentialPremiumRewards}");
    }
}

/// <summary>Says that first class was bought.</summary>
public sealed class PNL_SeasonPass_PurchaseSuccessful : PNL_SeasonPassNotice
{
    public void ShowStorePurchasesResultsScreen() => ShowPopupOnTopAsync().Forget();
}

/// <summary>Says, under the event's emblem, that it ended with unclaimed prizes.</summary>
public sealed class PNL_ProgressionEventOver : UIPanel_Popup_Validated
{
    [Authored] Image emblem = null!;
    [Authored] Dictionary<string, Sprite> emblems = [];

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        emblem.Sprite = emblems[Service.Get<ProgressionEventService>().LastEndedKind];
    }
}

/// <summary>What first class gives, and the way to the purchase sheet.</summary>
public sealed class PNL_SeasonPassIntroPurchase : UIPanel_Popup_Validated
{
    [Authored] UILocLabelBase prizesText = null!, heartsText = null!, lastStopText = null!;
    [Authored] PriceTag buyButton = null!;

    readonly PressGuard buying = new();
    string? openedFrom;

    public static string PriceText =>
        ServerService.GetCatalogItem(
            ProgressionEventService.PremiumPassProductId)?.PriceInCents() is { } cents ? WareLook.ListPrice(cents) : "";

    static ProgressionEventService Events => Service.Get<ProgressionEventService>();

    /// <param name="screenName">Where the player asked for it.</param>
    public void Open(string screenName)
    {
        openedFrom = screenName;
        ShowPopupOnTopAsync().Forget();
    }

    /// <summary>Stays open below the sheet, for players who come back without buying.</summary>
    public void UI_Buy() => buying.Run(async () =>
    {
        bool isBought = await Events.PurchasePremiumPass(openedFrom ?? GameFSM.FSM.CurrentStatePath);
        if (isBought || Events.SeasonPassChestData.IsEventOver) UI_ClosePopup_Confirm();
    });

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        var pass = Events.SeasonPassChestData;
        int waiting = pass.PotentialPremiumRewards;
        LocID prizes = waiting > 0 ? "SeasonPass_PerkPrizesNow" : "SeasonPass_PerkPrizes";
        prizesText.Set(prizes, [$"{pass.PremiumTiers.Count}", $"{waiting}"]);
        heartsText.SetSubstituteStrings($"{VeyraServerSettings.Settings.LivesSettings.RechargeUntilLivesSeasonPass}");
        lastStopText.SetSubstituteStrings($"{pass.EventSettings?.GrandPrizeRepeatPoints}");
        buyButton.Show(null, PriceText);
    }

    protected override void OnHidden() => openedFrom = null;
}
