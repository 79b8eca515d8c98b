using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.UI;

/// <summary>
/// The contents of the piggy bank, and a button to buy them. At home it has its own state; after a level it opens over the win screen.
/// </summary>
public sealed class PNL_PiggyBank : UIPanel_Validated
{
    const float RockDegrees = 3, RockSeconds = 2.4f;
    const float GavelRaised = 10, GavelDown = 62, SwingSeconds = .13f, CarrySeconds = .3f;

    [Authored] Image pig = null!;
    [Authored] Sprite emptyPig = null!, halfFullPig = null!, fullPig = null!;
    [Authored] SceneObject rays = null!;
    [Authored] RectTransform gavel = null!, gavelPlace = null!, openMark = null!;
    [Authored] MoneyFlight flight = null!;
    [Authored] UILocLabelBase advice = null!, openLabel = null!;
    [Authored] Label amount = null!, openFigure = null!, fullFigure = null!;
    [Authored] ProgressBar bar = null!;
    [Authored] Button open = null!;

    readonly PressGuard guard = new();

    public void UI_Buy() => guard.Run(Buy);

    public void UI_Close() => guard.IfIdle(UI_ClosePopup_Cancel);

    protected override void OnTurnOn()
    {
        PNL_Currency.Borrow(this, new() { CoinTokens = true });
        ShowContents();
        bar.Show(0, PiggyBankService.MaxCapacity);
        bar.GrowTo(PiggyBankService.CurrentAmount);
    }

    protected override void LateUpdate()
    {
        bool rocks = pig.Sprite != emptyPig && !guard.IsBusy;
        float swing = (float)Math.Sin(Clock.UnscaledTime / RockSeconds * Math.Tau);
        pig.Transform.LocalAngles = new(0, 0, rocks ? swing * RockDegrees : 0);
    }

    void ShowContents()
    {
        bool canOpen = PiggyBankService.CanPurchase;
        int least = PiggyBankService.MinPurchasable, most = PiggyBankService.MaxCapacity;
        int perWin = VeyraServerSettings.Settings.PiggyBankSettings.EarnedPerLevel;
        pig.Sprite = PiggyBankService.IsFull ? fullPig : canOpen ? halfFullPig : emptyPig;
        rays.SetActive(canOpen);
        advice.Set(PiggyBankService.IsFull ? "Piggy_Full" : canOpen ? "Piggy_Ready" : "Piggy_Saving", [$"{perWin}", $"{least}"]);
        (amount.Text, openFigure.Text, fullFigure.Text) = ($"{PiggyBankService.CurrentAmount}", $"{least}", $"{most}");
        openMark.AnchorMin = openMark.AnchorMax = new((float)least / most, .5f);
        int cents = ServerService.GetCatalogItemForce(PiggyBankService.ProductId).PriceInCents() ?? 0;
        openLabel.Set("Piggy_Open", [WareLook.ListPrice(cents)]);
        open.Interactable = canOpen;
    }

    async Task Buy()
    {
        bool bought = false;
        await flight.Pay(async () =>
        {
            bought = await Service.Get<IStoreService>().Purchase(PiggyBankService.ProductId);
            if (bought) await KnockOpen();
            return bought;
        });
        if (bought) UI_ClosePopup_Confirm();
    }

    async Task KnockOpen()
    {
        var rest = gavel.AnchoredPosition;
        open.Interactable = false;
        await gavel.TweenPosition(gavelPlace.Position, CarrySeconds).WithEase(Ease.InOutQuad);
        for (int tap = 0; tap < 2; tap++)
        {
            await gavel.TweenLocalAngles(new(0, 0, -GavelRaised), SwingSeconds);
            await gavel.TweenLocalAngles(new(0, 0, GavelDown), SwingSeconds).WithEase(Ease.InQuad);
            Audio.Play("Store_Gavel");
            _ = pig.Transform.PunchScale(new(.04f, -.06f, 0), 2 * SwingSeconds, vibrato: 4);
        }
        _ = gavel.TweenLocalAngles(default, CarrySeconds);
        _ = gavel.TweenAnchoredPosition(rest, CarrySeconds).WithEase(Ease.InOutQuad);
        _ = bar.GrowTo(0);
        ShowContents();
    }
}
