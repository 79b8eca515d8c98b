using Backend.Client;
using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

static class Currency
{
    public const string Coins = "CN", Credits = "GM", Stars = "ST";

    /// <summary>Paid out like a currency, but kept in the core data and never spent.</summary>
    public const string Reputation = "RP";

    /// <summary>The currencies that have a balance.</summary>
    public static readonly IReadOnlyList<string> All = [Coins, Credits, Stars];

    public static bool IsKnown(string code) => All.Contains(code);

    /// <summary>The member of the core data that counts the total ever earned.</summary>
    public static string EarnedMember(string code) => code switch
    {
        Coins => "TotalCoinsEarned",
        Credits => "TotalCoinTokensEarned",
        _ => "TotalStarsEarned",
    };
}

/// <summary>A player's balances and items. Every change is written at once, and remembered for the answer.</summary>
sealed class Inventory(Call call)
{
    readonly HashSet<string> changedBalances = [], changedItems = [];
    readonly List<string> removedInstances = [];

    /// <param name="Uses">Null for an item that is owned only once.</param>
    sealed record Instance(string Id, string Item, int? Uses, DateTime Bought, DateTime? Expires);

    Dictionary<string, int> Balances => field ??= call.Sql
        .Rows<(string Code, long Amount)>("SELECT code, amount FROM balances WHERE player = @PlayerId", new { call.PlayerId })
        .ToDictionary(row => row.Code, row => (int)row.Amount);

    /// <summary>One per owned item, oldest first.</summary>
    List<Instance> Instances => field ??= LoadInstances();

    public int BalanceOf(string code) => Balances.GetValueOrDefault(code);

    public bool Owns(string itemId) => Find(itemId) != null;

    public void SetBalance(string code, int amount)
    {
        Balances[code] = amount;
        changedBalances.Add(code);
        call.Sql.Run(
            "INSERT INTO balances VALUES (@PlayerId, @code, @amount) ON CONFLICT (player, code) DO UPDATE SET amount = @amount",
            new { call.PlayerId, code, amount });
    }

    /// <summary>Deducts a price, or refuses the whole call.</summary>
    public void Charge(string code, int price)
    {
        if (price > BalanceOf(code)) throw new Refusal(Reason.NotEnoughCurrency, $"It costs {price} {code}; there are {BalanceOf(code)}.");
        if (price > 0) SetBalance(code, BalanceOf(code) - price);
    }

    public void Grant(IEnumerable<KeyValuePair<string, int>> amounts)
    {
        foreach (var (id, amount) in amounts) Grant(id, amount);
    }

    /// <param name="id">A currency code or the id of an item in the catalogue.</param>
    /// <exception cref="OverflowException">The total would be too large to store.</exception>
    public void Grant(string id, int amount = 1)
    {
        if (amount <= 0) return;
        if (id == Currency.Reputation) call.Core.Reputation = checked(call.Core.Reputation + amount);
        else if (Currency.IsKnown(id))
        {
            SetBalance(id, checked(BalanceOf(id) + amount));
            call.Core.Add(Currency.EarnedMember(id), amount);
        }
        else if (call.Content.Catalogue.Find(id) is { } item) Grant(item, amount);
        else call.Options.LogError($"{id} can't be granted: the catalogue has no such item.");
    }

    /// <summary>Removes at most what is there. Ignores an instance that isn't the player's.</summary>
    public void Consume(string instanceId, int count)
    {
        if (count == 0 || Instances.Find(instance => instance.Id == instanceId) is not { } owned) return;
        if (owned.Uses > count) Write(owned with { Uses = owned.Uses - count });
        else
        {
            Instances.Remove(owned);
            Delete(owned);
        }
    }

    /// <returns>Whether the player had one.</returns>
    public bool TryUseUp(string itemId)
    {
        if (Find(itemId) is not { } owned) return false;
        Consume(owned.Id, 1);
        return true;
    }

    public InventoryResult Describe() => new(Instances.ConvertAll(Describe), Currency.All.ToDictionary(code => code, BalanceOf));

    /// <summary>
    /// What this call changed. "UsesIncrementedBy" is 0, because the game would add a bundle's currencies once for each use, and these
    /// balances already include them.
    /// </summary>
    public JObject DescribeChanges()
    {
        var changed = Instances.Where(instance => changedItems.Contains(instance.Item));
        return Wire.ToJson(new
        {
            virtualCurrencyChanges = changedBalances.ToDictionary(code => code, code => new CurrencyChange(BalanceOf(code))),
            itemChanges = changed.Select(instance => Describe(instance) with { UsesIncrementedBy = 0 }),
            removedItems = removedInstances,
        });
    }

    Instance? Find(string itemId) => Instances.Find(instance => instance.Item == itemId);

    void Grant(Product item, int amount)
    {
        if (item.IsOwnedOnce)
        {
            if (Owns(item.ItemId)) return;
            Write(NewInstance(item));
            amount = 1;
        }
        else if (item.Bundle == null) Stack(item, amount);
        foreach (var (id, count) in item.Contents) Grant(id, checked(count * amount));
    }

    void Stack(Product item, int amount)
    {
        var owned = Find(item.ItemId) ?? NewInstance(item);
        Write(owned with { Uses = checked((owned.Uses ?? 0) + amount) });
        if (item.Consumable is not { UsagePeriod: > 0 and uint seconds, UsagePeriodGroup: var name }) return;

        var group = Instances.FindAll(instance => instance.Item == item.ItemId || (name != null && GroupOf(instance) == name));
        var end = (group.Max(instance => instance.Expires) ?? call.RealNow).AddSeconds((double)seconds * amount);
        foreach (var instance in group) Write(instance with { Expires = end });
    }

    string? GroupOf(Instance instance) => call.Content.Catalogue.Find(instance.Item)?.Consumable?.UsagePeriodGroup;

    Instance NewInstance(Product item) => new(Secrets.NewId(), item.ItemId, null, call.RealNow, null);

    ItemInstance Describe(Instance instance) => new()
    {
        ItemId = instance.Item,
        ItemInstanceId = instance.Id,
        ItemClass = call.Content.Catalogue.Find(instance.Item)?.ItemClass ?? "",
        RemainingUses = instance.Uses,
        PurchaseDate = instance.Bought,
        Expiration = instance.Expires,
    };

    /// <summary>Expired items stay in the database, and count again if the clock was merely ahead.</summary>
    List<Instance> LoadInstances()
    {
        const string Query = "SELECT instance, item, uses, bought, expires FROM items WHERE player = @PlayerId ORDER BY bought, item";
        var rows = call.Sql.Rows<(string Id, string Item, long? Uses, long Bought, long? Expires)>(Query, new { call.PlayerId });
        var all = rows.ConvertAll(row => new Instance(row.Id, row.Item, (int?)row.Uses, row.Bought.AsTime(), row.Expires?.AsTime()));
        removedInstances.AddRange(all.Where(HasExpired).Select(instance => instance.Id));
        return all.FindAll(instance => !HasExpired(instance));

        bool HasExpired(Instance instance) => instance.Expires <= call.RealNow;
    }

    void Write(Instance instance)
    {
        const string Statement = """
            INSERT INTO items VALUES (@Id, @PlayerId, @Item, @Uses, @bought, @expires)
            ON CONFLICT (instance) DO UPDATE SET uses = @Uses, expires = @expires
            """;
        int at = Instances.FindIndex(other => other.Id == instance.Id);
        if (at >= 0) Instances[at] = instance;
        else
        {
            Instances.Add(instance);
            call.Sql.Run("DELETE FROM items WHERE player = @PlayerId AND item = @Item", new { call.PlayerId, instance.Item });   // expired
        }
        changedItems.Add(instance.Item);
        var (bought, expires) = (instance.Bought.Stored(), instance.Expires?.Stored());
        call.Sql.Run(Statement, new { instance.Id, call.PlayerId, instance.Item, instance.Uses, bought, expires });
    }

    void Delete(Instance instance)
    {
        removedInstances.Add(instance.Id);
        call.Sql.Run("DELETE FROM items WHERE instance = @Id", new { instance.Id });
    }
}
