namespace Veyra.Server;

/// <summary>The balances in a player's record, always from its current inventory.</summary>
public sealed class Currency(User user)
{
    public const string CoinsCode = "CN", CoinTokensCode = "GM", StarsCode = "ST";

    public int Stars => GetCurrencyAmount(StarsCode);
    public int Coins => GetCurrencyAmount(CoinsCode);

    /// <summary>What players know as credits.</summary>
    public int CoinTokens => GetCurrencyAmount(CoinTokensCode);

    public int Reputation => user.CoreData.Reputation;

    public bool CanAfford(int cost, string currencyCode) => cost == 0 || Balance(currencyCode) >= cost;

    public int GetCurrencyAmount(string currencyCode) => Balance(currencyCode) ?? 0;

    int? Balance(string code) => user.Inventory?.VirtualCurrency.TryGetValue(code, out int balance) == true ? balance : null;
}
