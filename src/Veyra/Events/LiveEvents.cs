using Veyra.Core;
using Veyra.Server;

namespace Veyra.Events;

/// <summary>A reward of a live event, of the competition or of the season pass has been claimed.</summary>
public struct ProgressionEventClaimedRewards
{
    /// <summary>"Competition" for the endless competition.</summary>
    public string eventID;

    /// <summary>The tier, counted from 0, or the rank in the competition.</summary>
    public int claimedRewardID;

    public string claimedRewardItemID;

    /// <summary>"Standard" or "Premium"; null for events that have no tracks.</summary>
    public string? rewardTrackID;
}

/// <summary>A live event has ended for the player.</summary>
public struct ProgressionEventEnded
{
    public string eventID;

    /// <summary>The highest tier claimed, counted from 0; -1 for none.</summary>
    public int claimedRewardCount;
}

/// <summary>A live event's popup has been opened.</summary>
public struct ProgressionEventOpened
{
    /// <summary>"NONE" when there is no event of that kind.</summary>
    public string eventID;

    public string screenName;

    /// <summary>Why it was opened: "EventWidgetPressed", "EventAutoOpen" …</summary>
    public string openContext;
}

/// <summary>A live event has started for the player.</summary>
public struct ProgressionEventStarted
{
    public string eventID;
}

/// <summary>The bought season pass has been claimed.</summary>
public struct PremiumSeasonPassClaimedEvent;

/// <summary>The premium season pass has been bought.</summary>
public struct SeasonPassPremiumPurchased
{
    /// <summary>The screen that led to it.</summary>
    public string openContext;
}

/// <summary>Asks for the popup that shows the prizes of the endless competition.</summary>
public struct ShowEndlessModeRewards
{
    /// <summary>The catalogue id of the prizes.</summary>
    public string bundleCode;
}

/// <summary>Asks for the popup that shows the rewards of a live event, before they are claimed.</summary>
public struct ShowProgressionEventRewards
{
    /// <summary>The catalogue ids of the tiers that are claimed.</summary>
    public List<string> bundleCodes;

    /// <summary>The tiers' room items, without those earned before.</summary>
    public List<ProgressionEventSettings.EventDecoration> enviroItems;

    /// <summary>What the player had before. Garments that were already there aren't shown again.</summary>
    public IInventory? inventoryBefore;
}
