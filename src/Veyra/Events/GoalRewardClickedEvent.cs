namespace Veyra.Events;

/// <summary>A prize of the daily goals is to be shown.</summary>
public struct GoalRewardClickedEvent
{
    public string RewardItemId;
}
