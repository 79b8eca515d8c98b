using Larkspur.GameFramework;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>Lets coins or credits fly from here into their purse, which counts them as they arrive.</summary>
public sealed class MoneyFlight : Component
{
    [Authored] string currency = Currency.CoinTokensCode;

    readonly FlyoutParticles pieces = new() { Size = .8f, FlyTime = .8f, EmitRate = 1, EmitCooldown = .03f, RandomRotation = 25 };

    int Balance => ServerService.User.Currency.GetCurrencyAmount(currency);

    /// <summary>Runs what pays the money, and keeps the purse from showing it before it is there.</summary>
    /// <param name="payment">Says whether it has paid.</param>
    public async Task Pay(int amount, Func<Task<bool>> payment)
    {
        using var purses = new HeldPurses();
        if (await payment() && IsActiveAndEnabled) await Fly(purses, amount);
    }

    /// <summary>Shows money arrive that was paid before this screen came.</summary>
    public async Task Show(int amount)
    {
        if (amount <= 0) return;
        using var purses = new HeldPurses();
        PNL_Currency.SetCurrencyAmount(currency, Balance - amount);
        await Wait.While(static () => Service.Get<ILoadingTransitionService>().IsCovering, Lifetime);
        await Fly(purses, amount);
    }

    Task Fly(HeldPurses purses, int amount)
    {
        pieces.SetSprite(Service.Get<UIIconService>().GetCurrencyIcon(currency));
        (pieces.Parent, pieces.StartTarget) = (PNL_Currency.Instance.Transform, Transform);
        Audio.Play("UI_HardCurrency_Receive");
        return purses.Fly(pieces, currency, Balance - amount, amount, Lifetime);
    }
}
