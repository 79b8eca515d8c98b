using Larkspur.GameFramework;
using Larkspur.Widgets;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>Lets credits fly from here into their purse, which counts them as they arrive.</summary>
public sealed class CreditsFlight : Component
{
    readonly FlyoutParticles pieces = new() { Size = .8f, FlyTime = .8f, EmitRate = 1, EmitCooldown = .03f, RandomRotation = 25 };

    static int Balance => ServerService.User.Currency.CoinTokens;

    /// <summary>Runs what pays the credits, and keeps the purse from showing them before they are there.</summary>
    /// <param name="_payment">Says whether it has paid.</param>
    public async Task Pay(int _amount, Func<Task<bool>> _payment)
    {
        using var purses = new HeldPurses();
        if (!await _payment() || !IsActiveAndEnabled) return;
        pieces.SetSprite(Service.Get<UIIconService>().GetCurrencyIcon(Currency.CoinTokensCode));
        (pieces.Parent, pieces.StartTarget) = (PNL_Currency.Instance.Transform, Transform);
        Audio.Play("UI_HardCurrency_Receive");
        await purses.Fly(pieces, Currency.CoinTokensCode, Balance - _amount, _amount, Lifetime);
    }
}
