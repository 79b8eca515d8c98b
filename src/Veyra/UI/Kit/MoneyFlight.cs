using Larkspur.GameFramework;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>Flies coins or credits from here into their purse, which counts them as they arrive.</summary>
public sealed class MoneyFlight : Component
{
    const int MostParticles = 30;

    [Authored] string currency = Currency.CoinTokensCode;

    readonly FlyoutParticles pieces = new() { Size = .8f, FlyTime = .8f, EmitRate = 1, EmitCooldown = .03f, RandomRotation = 25 };

    /// <summary>Flies money into its purse, which counts it as it arrives.</summary>
    /// <param name="onEmit">Called each time with how many have left so far.</param>
    /// <param name="count">How many pieces fly, whatever they are worth. By default one per coin, up to thirty.</param>
    public static Task Fly(MoneyOnItsWay money, FlyoutParticles flyout, string currencyCode, int amount, CancellationToken cancel = default,
        Action<int>? onEmit = null, int? count = null)
    {
        if (amount <= 0) return Task.CompletedTask;
        int landed = 0;
        flyout.MaxParticles = count ?? Math.Min(amount, MostParticles);
        flyout.EndTarget = PNL_Currency.Instance.GetCurrencyContainer(currencyCode).Transform;
        flyout.OnParticlesDestroyed = (arrived, all) =>
        {
            int landedBefore = landed;
            landed = amount * Math.Min(arrived, all) / all;
            money.Land(currencyCode, landed - landedBefore);
        };
        return flyout.SpawnFlyoutParticles(flyout.MaxParticles, onEmit, cancel);
    }

    /// <summary>Runs the payment, and keeps the purse from showing the money before it arrives.</summary>
    /// <param name="payment">Returns whether it has paid.</param>
    public async Task Pay(Func<Task<bool>> payment)
    {
        using var money = new MoneyOnItsWay();
        if (await payment() && IsActiveAndEnabled) await Show(money);
    }

    /// <summary>Shows the money arriving, once the screen is visible.</summary>
    public async Task Show(MoneyOnItsWay money)
    {
        if (money[currency] <= 0) return;
        await Wait.While(static () => Service.Get<ILoadingTransitionService>().IsCovering, Lifetime);
        pieces.SetSprite(Service.Get<UIIconService>().GetCurrencyIcon(currency));
        (pieces.Parent, pieces.StartTarget) = (PNL_Currency.Instance.Transform, Transform);
        Audio.Play("UI_HardCurrency_Receive");
        await Fly(money, pieces, currency, money[currency], Lifetime);
    }
}
