namespace Veyra.Core;

/// <summary>
/// Money that is paid and has yet to fly into its purse, which doesn't count it until then. Make one before anything is paid: the latest
/// takes in whatever the player receives. Disposed of, it leaves what hasn't flown to the one before, and at last to the purses.
/// </summary>
public sealed class MoneyOnItsWay : IDisposable
{
    /// <summary>The latest comes last.</summary>
    static List<MoneyOnItsWay> all = [];

    readonly Dictionary<string, int> amounts = [];
    bool waitsForHome;

    public static event Action? Landed;

    public MoneyOnItsWay() => all.Add(this);

    /// <summary>Less than 0 for what has landed before a slow server has paid it.</summary>
    public int this[string currencyCode] => amounts.GetValueOrDefault(currencyCode);

    [ProgramLoad]
    static void ForgetAll() => (all, Landed) = ([], null);

    public static int Sum(string currencyCode) => all.Sum(money => money[currencyCode]);

    public static void Receive(string currencyCode, int amount) => all.FindLast(money => !money.waitsForHome)?.Add(currencyCode, amount);

    /// <summary>Takes over what waits for home, and whatever else was left lying.</summary>
    public static MoneyOnItsWay TakeOver()
    {
        var latest = new MoneyOnItsWay();
        foreach (var earlier in all.SkipLast(1).ToArray()) earlier.Dispose();
        return latest;
    }

    /// <summary>It takes in nothing more, and flies when the player is next at home.</summary>
    public void WaitForHome() => waitsForHome = true;

    /// <summary>Puts all that it has taken in into the purses, without a flight.</summary>
    public void LandAll() => amounts.Keys.ToList().ForEach(code => Land(code, this[code]));

    public void Land(string currencyCode, int amount)
    {
        Add(currencyCode, -amount);
        Landed?.Invoke();
    }

    public void Dispose()
    {
        if (!all.Remove(this)) return;
        foreach (var (code, rest) in amounts) Receive(code, rest);
        Landed?.Invoke();
    }

    void Add(string currencyCode, int amount) => amounts[currencyCode] = this[currencyCode] + amount;
}
