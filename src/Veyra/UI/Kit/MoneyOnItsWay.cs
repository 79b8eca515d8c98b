using Larkspur.Widgets;

namespace Veyra.UI;

/// <summary>
/// Money that is paid and has yet to fly into its purse, which doesn't count it until then. Make one before anything is paid: the latest
/// takes in whatever the player receives. Disposed of, it leaves what hasn't flown to the one before, and at last to the purses.
/// </summary>
public sealed class MoneyOnItsWay : IDisposable
{
    const int MostParticles = 30;

    readonly PNL_Currency purses = PNL_Currency.Instance;
    readonly Dictionary<string, int> amounts = [];

    public MoneyOnItsWay() => purses.MoneyOnItsWay.Add(this);

    /// <summary>It takes in nothing more, and flies when the player is next at home.</summary>
    public bool WaitsForHome { get; private set; }

    /// <summary>Less than 0 for what has landed before a slow server has paid it.</summary>
    public int this[string currencyCode] => amounts.GetValueOrDefault(currencyCode);

    /// <summary>Takes over what waits for home, and whatever else was left lying.</summary>
    public static MoneyOnItsWay TakeOver()
    {
        var all = new MoneyOnItsWay();
        foreach (var earlier in all.purses.MoneyOnItsWay.SkipLast(1).ToArray()) earlier.Dispose();
        return all;
    }

    public void WaitForHome() => WaitsForHome = true;

    public void Receive(string currencyCode, int amount) => amounts[currencyCode] = this[currencyCode] + amount;

    /// <summary>Puts all that it has taken in into the purses, without a flight.</summary>
    public void Arrive()
    {
        amounts.Clear();
        PNL_Currency.Refresh();
    }

    public void Land(string currencyCode, int amount)
    {
        Receive(currencyCode, -amount);
        PNL_Currency.Refresh();
    }

    /// <summary>Lets money fly into its purse, which counts along.</summary>
    /// <param name="onEmit">Hears each time how many have left so far.</param>
    /// <param name="pieces">How many fly, whatever they are worth; left out, one for each coin, up to thirty.</param>
    public Task Fly(FlyoutParticles flyout, string currencyCode, int amount, CancellationToken cancel = default, Action<int>? onEmit = null,
        int? pieces = null)
    {
        if (amount <= 0) return Task.CompletedTask;
        int landed = 0;
        flyout.MaxParticles = pieces ?? Math.Min(amount, MostParticles);
        flyout.EndTarget = purses.GetCurrencyContainer(currencyCode).Transform;
        flyout.OnParticlesDestroyed = (arrived, all) =>
        {
            int landedBefore = landed;
            landed = amount * Math.Min(arrived, all) / all;
            Land(currencyCode, landed - landedBefore);
        };
        return flyout.SpawnFlyoutParticles(flyout.MaxParticles, onEmit, cancel);
    }

    public void Dispose()
    {
        if (!purses.MoneyOnItsWay.Remove(this)) return;
        if (purses.AwaitedMoney is { } other)
            foreach (var (code, rest) in amounts) other.Receive(code, rest);
        PNL_Currency.Refresh();
    }
}
