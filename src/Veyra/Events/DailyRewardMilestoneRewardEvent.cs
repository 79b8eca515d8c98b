namespace Veyra.Events;

/// <summary>The reward of a daily-login milestone is to be shown.</summary>
public struct DailyRewardMilestoneRewardEvent
{
    public string RewardItemId;
}
