namespace Veyra.Events;

/// <summary>Daily goals have been claimed.</summary>
public partial struct GoalsClaimedEvent
{
    /// <summary>Credits for all of them together.</summary>
    public int RewardedCredits;

    /// <summary>In no particular order.</summary>
    public ClaimedGoal[] ClaimedGoals;
}
