namespace Veyra.Events;

/// <summary>The daily goals have earned a prize.</summary>
public struct GoalRewardUnlockedEvent
{
    /// <summary>Counted from 0.</summary>
    public int RewardIndex;
}
