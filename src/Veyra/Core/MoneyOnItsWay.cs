namespace Veyra.Core;

/// <summary>
/// Money that was paid but hasn't flown into its purse yet, which doesn't count it until then. Create one before anything is
/// paid: the latest one collects whatever the player receives. When disposed, it leaves the rest to the previous one, or finally
/// to the purses.
/// </summary>
public sealed class MoneyOnItsWay : IDisposable
{
    /// <summary>The latest is last.</summary>
    static List<MoneyOnItsWay> all = [];

    readonly Dictionary<string, int> amounts = [];
    bool waitsForHome;

    public static event Action? Landed;

    public MoneyOnItsWay() => all.Add(this);

    /// <summary>Negative if it has landed before a slow server has paid it.</summary>
    public int this[string currencyCode] => amounts.GetValueOrDefault(currencyCode);

    [ProgramLoad]
    static void ForgetAll() => (all, Landed) = ([], null);

    public static int Sum(string currencyCode) => all.Sum(money => money[currencyCode]);

    public static void Receive(string currencyCode, int amount) => all.FindLast(money => !money.waitsForHome)?.Add(currencyCode, amount);

    /// <summary>Takes over what is waiting for home, and any other leftovers.</summary>
    public static MoneyOnItsWay TakeOver()
    {
        var latest = new MoneyOnItsWay();
        foreach (var earlier in all.SkipLast(1).ToArray()) earlier.Dispose();
        return latest;
    }

    /// <summary>Stops collecting. The money flies when the player is next at home.</summary>
    public void WaitForHome() => waitsForHome = true;

    /// <summary>Puts all collected money into the purses without an animation.</summary>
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
