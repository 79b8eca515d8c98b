using Veyra.Core;

namespace Veyra.Events;

/// <summary>One of the player's balances has gone up.</summary>
public struct CurrencyReceivedEvent
{
    /// <summary>"CN" coins, "GM" credits or "ST" stars.</summary>
    public string CurrencyCode;

    /// <summary>By how much; at least 1.</summary>
    public int Amount;
}

/// <summary>One of the player's balances has gone down.</summary>
public struct CurrencySpentEvent
{
    /// <summary>"CN" coins, "GM" credits or "ST" stars.</summary>
    public string CurrencyCode;

    /// <summary>By how much; at least 1.</summary>
    public int Amount;
}

/// <summary>Progress rewards have been claimed.</summary>
public struct RewardsClaimedEvent
{
    public int CoinsEarned;
    public int CreditsEarned;
}

/// <summary>Asks for the sequence that shows rewards one by one.</summary>
public struct ShowRewards
{
    /// <summary>Shared: copy what you keep.</summary>
    public IEnumerable<Reward> rewards;
}
