namespace Veyra.Events;

/// <summary>A reward of a live event, of the competition or of the season pass has been claimed.</summary>
public struct ProgressionEventClaimedRewards
{
    /// <summary>"Competition" for the endless competition.</summary>
    public string eventID;

    /// <summary>The tier from 0, or the rank in the competition.</summary>
    public int claimedRewardID;

    public string claimedRewardItemID;

    /// <summary>"Standard" or "Premium"; null for events that have no tracks.</summary>
    public string? rewardTrackID;
}
