namespace Veyra.Events;

/// <summary>A daily goal has been reached.</summary>
public struct GoalCompletedEvent
{
    public string GoalId;
}

/// <summary>A prize of the daily goals is to be shown.</summary>
public struct GoalRewardClickedEvent
{
    public string RewardItemId;
}

/// <summary>The daily goals have earned a prize.</summary>
public struct GoalRewardUnlockedEvent
{
    /// <summary>Counted from 0.</summary>
    public int RewardIndex;
}

/// <summary>Daily goals have been claimed.</summary>
public struct GoalsClaimedEvent
{
    /// <summary>Credits for all of them together.</summary>
    public int RewardedCredits;

    /// <summary>In no particular order.</summary>
    public ClaimedGoal[] ClaimedGoals;

    public struct ClaimedGoal
    {
        public string GoalId;
        public string GoalGeneratorName;
        public int RewardedCredits;
    }
}

/// <summary>The player asks to go from a daily goal to the room that it wants decorated.</summary>
public struct GoToEnvironmentGoalEvent;
