namespace Veyra.Events;

/// <summary>A balance of the player has gone up.</summary>
public struct CurrencyReceivedEvent
{
    /// <summary>"CN" coins, "GM" credits or "ST" stars.</summary>
    public string CurrencyCode;

    /// <summary>By how much; at least 1.</summary>
    public int Amount;
}
