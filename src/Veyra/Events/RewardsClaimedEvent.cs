namespace Veyra.Events;

/// <summary>Rewards of progress were claimed.</summary>
public struct RewardsClaimedEvent
{
    public int CoinsEarned;
    public int CreditsEarned;
}
