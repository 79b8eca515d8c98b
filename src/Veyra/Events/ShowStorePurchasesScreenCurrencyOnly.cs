namespace Veyra.Events;

/// <summary>Asks for the popup that shows a bought amount of a currency.</summary>
public struct ShowStorePurchasesScreenCurrencyOnly
{
    public string currencyCode;
    public int amount;
}
