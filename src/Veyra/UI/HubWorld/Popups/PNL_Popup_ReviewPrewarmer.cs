using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Services;

namespace Veyra.UI;

/// <summary>Asks for a star rating. A high one leads to the store page, a low one to an offer to write to us.</summary>
public sealed class PNL_Popup_ReviewPrewarmer : UIPanel_Popup
{
    const int noStarsSelected = -1;

    static readonly LocID sorryTitle = "Review_SorryTitle", sorryBody = "Review_SorryBody";

    [Authored] Image[] reviewStarImages = [];
    [Authored] SceneObject popupFTUEHand = null!;
    [Authored] Button rateButton = null!;

    /// <summary>The lowest rating that leads to the store.</summary>
    [Authored] int nativeReviewThreshold = 4;

    int starsSelected = noStarsSelected;

    /// <param name="starID">From 0 at the left.</param>
    public void UI_StarPressed(int starID)
    {
        starsSelected = starID;
        for (int i = 0; i < reviewStarImages.Length; i++) reviewStarImages[i].Object.SetActive(i <= starsSelected);
        popupFTUEHand.SetActive(starsSelected == noStarsSelected);
        rateButton.Interactable = starsSelected != noStarsSelected;
    }

    public void UI_RateButtonClicked()
    {
        if (starsSelected == noStarsSelected) return;
        UI_ClosePopup_Confirm();
        if (starsSelected + 1 < nativeReviewThreshold)
        {
            UIPanelService.GetPopup(UIPopupIds.PopupYesNo).SetTitle(sorryTitle).SetBodyText(sorryBody).ShowPopupOnTop(OfferSupport);
            return;
        }
        Service.Get<AppReviewService>().OpenStorePage();
        AppReviewService.PlayerHasReviewedApp = true;
    }

    protected override void OnTurnOn() => UI_StarPressed(noStarsSelected);

    static void OfferSupport(string answer)
    {
        if (answer != PopupResult_Confirm) return;
        Service.Get<SupportDeskService>().OpenSupportDesk(SupportDeskService.IssueType.vx_general_support);
    }
}
