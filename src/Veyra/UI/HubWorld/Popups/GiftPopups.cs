using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.UI;

/// <summary>The letter about compensation for a migrated save. The server has already paid it, and is told once it has been read.</summary>
public sealed class PNL_Popup_UpdateCompensation : UIPanel_Popup_Validated
{
    const float FadeSeconds = 0.2f;

    [Authored] Label cashLabel = null!, creditsLabel = null!, letterTimeLabel = null!;
    [Authored] UILocLabelBase hoursLabel = null!, customTitleLabel = null!, customBodyLabel = null!;
    [Authored] CanvasGroup canvasGroup = null!;
    [Authored] FlyoutParticles creditsFlyout = new(), cashFlyout = new(), livesFlyout = new();

    readonly PressGuard guard = new();

    static MigrationData Grant => ServerService.User.Notifications.MigrationData ?? new();

    public void UI_ClaimButtonPressed() => guard.Run(Claim);

    protected override void OnTurnOn()
    {
        var grant = Grant;
        canvasGroup.Alpha = 1;
        (cashLabel.Text, creditsLabel.Text) = ($"{grant.GrantedCash}", $"{grant.GrantedCredits}");
        hoursLabel.SetSubstituteStrings(new LocSubstring($"{grant.GrantedLivesHours}"));
        ShowChip(cashLabel, grant.GrantedCash);
        ShowChip(creditsLabel, grant.GrantedCredits);
        ShowChip(hoursLabel, grant.GrantedLivesHours);
        PNL_Currency.Borrow(this, new() { Lives = true, Coins = true, CoinTokens = true });
        letterTimeLabel.Text = TimeText.LongDate(Clock.LocalNow);
        Write(customTitleLabel, grant.TitleLocId, grant.CustomTitle);
        Write(customBodyLabel, grant.BodyLocId, grant.CustomBody);

        static void ShowChip(Component label, int amount) => label.Transform.Parent!.Object.SetActive(amount > 0);

        static void Write(UILocLabelBase label, string? id, Notification.CustomLocText? own)
        {
            if (!string.IsNullOrEmpty(id)) label.Set(new LocID(id));
            else if (own != null) label.SetTextDirectly(PlainText.Of(own.Value.Text));
        }
    }

    async Task Claim()
    {
        var grant = Grant;
        var flights = ShowRewardParticleFlyouts(grant);
        try { await AsyncCall.TrySaveProgress(() => ServerService.User.RunGenericUpdateServerScript("Entity-MigrateDataV2Claimed", [])); }
        catch (Exception)
        {
            await flights;
            canvasGroup.Alpha = 1;
            throw;
        }
        EventManager.Fire(this, new DataMigratedEvent { hcValue = grant.GrantedCredits, scValue = grant.GrantedCash, version = "2.0.0" });
        await flights;
        UI_ClosePopup_Confirm();
    }

    async Task ShowRewardParticleFlyouts(MigrationData grant)
    {
        if (grant is { GrantedCash: 0, GrantedCredits: 0, GrantedLivesHours: 0 }) return;
        var purses = PNL_Currency.Instance;
        creditsFlyout.EndTarget = purses.CoinTokensContainer.Transform;
        cashFlyout.EndTarget = purses.CoinsContainer.Transform;
        livesFlyout.EndTarget = PNL_Hub.HubInstance.PlayButtonTransform;
        await Task.WhenAll(
            canvasGroup.FadeTo(0, FadeSeconds),
            creditsFlyout.SpawnFlyoutParticles(grant.GrantedCredits),
            cashFlyout.SpawnFlyoutParticles(grant.GrantedCash),
            livesFlyout.SpawnFlyoutParticles(grant.GrantedLivesHours));
    }
}

/// <summary>A one-off gift of credits.</summary>
public sealed class PNL_Popup_Prewarmer : UIPanel_Popup_Validated
{
    [Authored] UILocLabelBase prewarmerText = null!;
    [Authored] FlyoutParticles flyoutParticles = new();
    [Authored] CanvasGroup canvasGroup = null!;

    readonly PressGuard guard = new();

    static int Amount => VeyraServerSettings.Settings.PreWarmerSettings.PreWarmerCreditsAmount;

    public void UI_ClaimButtonClicked() => guard.Run(async () =>
    {
        using var money = new MoneyOnItsWay();
        await Service.Get<PreWarmerService>().ClaimPreWarmer();
        canvasGroup.Alpha = 0;
        await MoneyFlight.Fly(money, flyoutParticles, Currency.CoinTokensCode, Amount);
        UI_ClosePopup_Confirm();
    });

    public void UI_Close() => guard.IfIdle(UI_ClosePopup_Cancel);

    protected override void OnTurnOn()
    {
        canvasGroup.Alpha = 1;
        PNL_Currency.Borrow(this, new() { CoinTokens = true });
        prewarmerText.SetSubstituteStrings(new LocSubstring($"{Amount}"));
    }
}
