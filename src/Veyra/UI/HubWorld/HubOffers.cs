using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Scripts;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.UI;

/// <summary>What is for sale on the home screen: the piggy bank, and up to three offers.</summary>
public sealed class HubOffers : Component
{
    const int MostOffers = 3;
    const float RockDegrees = 3, RockSeconds = 1.6f;

    static readonly LocID fullText = -1065618235;

    [Authored] SceneObject limtedTimeOfferButton = null!, piggyBankButton = null!;
    [Authored] UILocLabelBase pigBankAmount = null!;
    [Authored] Image piggyBankIcon = null!;
    [Authored] Sprite emptyPiggyBankSprite = null!, mediumPiggyBankSprite = null!, fullPiggyBankSprite = null!;

    bool pigRocks;

    public void Refresh()
    {
        UpdateLimitedTimeOffer();
        ChooseBundles();
        UpdatePiggyBankButton();
    }

    protected override void Update()
    {
        float swing = pigRocks ? MathF.Sin((float)(Clock.Time % RockSeconds) / RockSeconds * MathF.Tau) : 0;
        piggyBankIcon.Transform.LocalAngles = new(0, 0, RockDegrees * swing);
    }

    /// <summary>Also starts an offer that may be shown but isn't running yet.</summary>
    void UpdateLimitedTimeOffer()
    {
        var service = Service.Get<LimitedTimeOfferService>();
        string id = ServerService.User.Monetisation.ActiveLimitedTimeOfferId;
        limtedTimeOfferButton.SetActive(!string.IsNullOrEmpty(id) && service.CanShowLimitedTimeOffer(id)
            && (service.HasActiveOffer(id) || service.StartLTO(id)));
    }

    /// <summary>Shows the first bundles that are available. The rest aren't even initialised, as that would start their timers.</summary>
    void ChooseBundles()
    {
        int shown = limtedTimeOfferButton.ActiveSelf ? 1 : 0;
        bool isAllowed = EmbeddedScriptService.ExecuteCustom<bool>("CurrencyPackHubButtonsEnabled");
        foreach (var bundle in GetComponentsInChildren<UI_HubBundleButton>(includeInactive: true))
        {
            if (isAllowed && shown < MostOffers) bundle.Init();
            else bundle.Object.SetActive(false);
            if (bundle.Object.ActiveSelf) shown++;
        }
    }

    void UpdatePiggyBankButton()
    {
        piggyBankButton.SetActive(PiggyBankService.CanDisplay);
        if (!piggyBankButton.ActiveSelf) return;
        if (PiggyBankService.IsFull) pigBankAmount.Set(fullText);
        else pigBankAmount.SetTextDirectly($"{PiggyBankService.CurrentAmount}");
        pigRocks = PiggyBankService.CanPurchase;
        piggyBankIcon.Sprite = PiggyBankService.IsFull ? fullPiggyBankSprite : pigRocks ? mediumPiggyBankSprite : emptyPiggyBankSprite;
    }
}
