using Larkspur.Widgets;

namespace Veyra.UI;

/// <summary>Keeps the purses at what they show until it is disposed of, so that money can be seen to arrive.</summary>
public sealed class HeldPurses : IDisposable
{
    const int MostParticles = 30;

    readonly PNL_Currency purses = PNL_Currency.Instance;

    public HeldPurses() => purses.Hold(this);

    /// <summary>Flies money into its purse, which counts along.</summary>
    /// <param name="onEmit">Hears each time how many have left so far.</param>
    public Task Fly(FlyoutParticles flyout, string currencyCode, int before, int amount, CancellationToken cancel = default,
        Action<int>? onEmit = null)
    {
        if (amount <= 0) return Task.CompletedTask;
        PNL_Currency.SetCurrencyAmount(currencyCode, before);
        flyout.MaxParticles = Math.Min(amount, MostParticles);
        flyout.EndTarget = purses.GetCurrencyContainer(currencyCode).Transform;
        flyout.OnParticlesDestroyed =
            (arrived, all) => PNL_Currency.SetCurrencyAmount(currencyCode, before + amount * Math.Min(arrived, all) / all);
        return flyout.SpawnFlyoutParticles(flyout.MaxParticles, onEmit, cancel);
    }

    /// <summary>The purses catch up with the player's record, unless somebody else still holds them.</summary>
    public void Dispose() => purses.Release(this);
}
