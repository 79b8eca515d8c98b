using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>Lets a panel that opens over any screen show the purses that it needs, and leave them as that screen had them.</summary>
sealed class BorrowedPurses
{
    (bool WereShown, PNL_Currency.CurrencySettings Settings, bool HadSettingsButton)? before;

    static UIPanelService Panels => Service.Get<UIPanelService>();

    /// <summary>Shows the credits, and these beside them.</summary>
    public void Borrow(bool _coins, bool _lives)
    {
        before ??= (Panels.ActivePanels.Contains(UIPanelIds.Currency), PNL_Currency.Settings, PNL_Currency.Instance.ShowsSettingsButton);
        if (!before.Value.WereShown) Panels.Show(UIPanelIds.Currency);
        PNL_Currency.ToggleVisibleCurrencies(_coins, _coinTokens: true, _stars: false, _lives, _medals: false, _plusIconsShowing: false);
        PNL_Currency.SetSettingsButtonVisibility(false);
    }

    public void GiveBack()
    {
        if (before is not { } state) return;
        before = null;
        PNL_Currency.ToggleVisibleCurrencies(state.Settings);
        PNL_Currency.SetSettingsButtonVisibility(state.HadSettingsButton);
        if (!state.WereShown) Panels.Hide(UIPanelIds.Currency);
    }
}

/// <summary>Lets credits fly from here into their purse, which counts them as they arrive.</summary>
public sealed class CreditsFlight : Component
{
    readonly FlyoutParticles pieces = new() { Size = .8f, FlyTime = .8f, EmitRate = 1, EmitCooldown = .03f, RandomRotation = 25 };

    static int Balance => ServerService.User.Currency.CoinTokens;

    /// <summary>Runs what pays the credits, and keeps the purse from showing them before they are there.</summary>
    /// <param name="_payment">Says whether it has paid.</param>
    public async Task Pay(int _amount, Func<Task<bool>> _payment)
    {
        using (var purses = new HeldPurses())
        {
            if (await _payment() && IsActiveAndEnabled)
            {
                pieces.SetSprite(Service.Get<UIIconService>().GetCurrencyIcon(Currency.CoinTokensCode));
                (pieces.Parent, pieces.StartTarget) = (PNL_Currency.Instance.Transform, Transform);
                Audio.Play("UI_HardCurrency_Receive");
                await purses.Fly(pieces, Currency.CoinTokensCode, Balance - _amount, _amount, Lifetime);
            }
        }
        PNL_Currency.Refresh();
    }
}
