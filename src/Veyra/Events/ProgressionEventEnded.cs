namespace Veyra.Events;

/// <summary>A live event has ended for the player.</summary>
public struct ProgressionEventEnded
{
    public string eventID;

    /// <summary>The highest tier claimed, from 0; -1 when none was.</summary>
    public int claimedRewardCount;
}
