using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>Lets a panel that opens over any screen show the purses that it needs, and leave them as that screen had them.</summary>
sealed class BorrowedPurses
{
    (bool WereShown, PNL_Currency.CurrencySettings Settings, bool HadSettingsButton, bool FollowedRecord)? before;

    static UIPanelService Panels => Service.Get<UIPanelService>();

    /// <summary>Shows the credits, and these beside them.</summary>
    public void Borrow(bool _coins, bool _lives)
    {
        var purses = PNL_Currency.Instance;
        before ??= (Panels.ActivePanels.Contains(UIPanelIds.Currency), PNL_Currency.Settings, purses.ShowsSettingsButton, purses.FollowsRecord);
        Panels.Show(UIPanelIds.Currency);
        PNL_Currency.ToggleVisibleCurrencies(_coins, _coinTokens: true, _stars: false, _lives, _medals: false, _plusIconsShowing: false);
        PNL_Currency.SetSettingsButtonVisibility(false);
    }

    public void GiveBack()
    {
        if (before is not { } state) return;
        before = null;
        PNL_Currency.ToggleVisibleCurrencies(state.Settings);
        PNL_Currency.SetSettingsButtonVisibility(state.HadSettingsButton);
        PNL_Currency.ToggleAutoRefreshEnabled(state.FollowedRecord);
        if (!state.WereShown) Panels.Hide(UIPanelIds.Currency);
    }
}

/// <summary>Lets credits fly from here into their purse, which counts them as they arrive.</summary>
public sealed class CreditsFlight : Component
{
    const int MostPieces = 14;

    readonly FlyoutParticles pieces = new() { Size = .9f, FlyTime = .8f, EmitRate = 1, EmitCooldown = .06f, RandomRotation = 25 };

    /// <summary>Runs what pays the credits, and keeps the purse from showing them before they are there.</summary>
    /// <param name="_payment">Says whether it has paid.</param>
    public async Task Pay(int _amount, Func<Task<bool>> _payment)
    {
        var purses = PNL_Currency.Instance;
        bool followedRecord = purses.FollowsRecord;
        PNL_Currency.ToggleAutoRefreshEnabled(false);
        try
        {
            if (await _payment() && IsActiveAndEnabled) await Fly(_amount, purses.CoinTokensIcon);
        }
        finally
        {
            PNL_Currency.ToggleAutoRefreshEnabled(followedRecord);
            ShowInPurse(_stillFlying: 0);
        }
    }

    async Task Fly(int _amount, Transform _purse)
    {
        pieces.SetSprite(Service.Get<UIIconService>().GetCurrencyIcon(Currency.CoinTokensCode));
        (pieces.Parent, pieces.StartTarget, pieces.EndTarget) = (_purse, Transform, _purse);
        pieces.MaxParticles = Math.Min(_amount, MostPieces);
        pieces.OnParticlesDestroyed = (arrived, all) =>
        {
            ShowInPurse(_amount - _amount * arrived / all);
            Audio.Play("CurrencyFlyOut");
        };
        Audio.Play("UI_HardCurrency_Receive");
        await pieces.SpawnFlyoutParticles(pieces.MaxParticles, cancellationToken: Lifetime);
    }

    static void ShowInPurse(int _stillFlying) =>
        PNL_Currency.SetCurrencyAmount(Currency.CoinTokensCode, ServerService.User.Currency.CoinTokens - _stillFlying);
}
