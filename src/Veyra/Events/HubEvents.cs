using Veyra.Core;

namespace Veyra.Events;

public static class HubWorld
{
    /// <summary>The player previews another item for a place in a room.</summary>
    public struct ChangeEnvironmentItem
    {
        public HubWorldEnvironments environment;

        /// <summary>The place in the room.</summary>
        public int itemCategoryIndex;

        /// <summary>The index of the item among those for the place.</summary>
        public int itemIndex;

        public string itemId;
        public bool playEquipAnimation;
    }

    /// <summary>The home screen is ready for the player.</summary>
    public struct EnteredHubworld;

    /// <summary>The player has chosen an item for a place in a room.</summary>
    public struct EnvironmentItemConfirmed
    {
        public HubWorldEnvironments environment;
        public int itemCategoryIndex;
        public string itemId;
    }

    /// <summary>The player has bought an item for a room. Fired before the item is confirmed.</summary>
    public struct EnvironmentItemPurchased
    {
        public HubWorldEnvironments environment;
        public int itemCategoryIndex;
        public string itemId;
    }

    /// <summary>Makes rooms show what is equipped now.</summary>
    public struct RefreshEnvironmentItems;

    /// <summary>Asks for the room of the home screen.</summary>
    public struct ShowHubEnvironment;

    /// <summary>Asks the home screen to say that no lives are left.</summary>
    public struct ShowOutOfLives;
}

/// <summary>The player wants to play but is out of lives.</summary>
public struct OutOfLives;

/// <summary>The number of lives has changed.</summary>
public struct LivesModifiedEvent
{
    /// <summary>True for a refill that was bought, false for a life that a level cost.</summary>
    public bool wasInvokedViaServer;

    /// <summary>"Lost Match3 Level" or "Purchase to Refill".</summary>
    public string reason;
}

/// <summary>The lives have been refilled for credits.</summary>
public struct LivesRefilledEvent;

/// <summary>A room is shown.</summary>
public struct EnvironmentLoadedEvent
{
    public string EnvironmentId;

    /// <summary>Whether a story scene shows it.</summary>
    public bool IsInNarrative;

    /// <summary>Whether that is the story's first scene, in which the character is created.</summary>
    public bool IsInCharacterCreation;
}

/// <summary>A room has been unloaded from memory.</summary>
public struct EnvironmentUnloadedEvent
{
    public string EnvironmentId;
}

/// <summary>The reward for logging in today has been claimed.</summary>
public struct DailyRewardClaimedEvent
{
    /// <summary>Whole days since the previous claim.</summary>
    public int DaysAbsent;

    /// <summary>Counted from 0.</summary>
    public int DailyRewardIndex;

    /// <summary>A currency code or a catalogue item.</summary>
    public string RewardId;

    public bool IsCurrency;

    /// <summary>As listed, before any doubling.</summary>
    public int CurrencyAmount;
}

/// <summary>The reward of a daily-login milestone is to be shown.</summary>
public struct DailyRewardMilestoneRewardEvent
{
    /// <summary>A currency code or a catalogue item.</summary>
    public string RewardItemId;

    public int RewardAmount;
}

/// <summary>The mailbox has been opened.</summary>
public struct EnteredMailboxEvent;

/// <summary>The mailbox has been closed.</summary>
public struct ExitMailboxEvent
{
    /// <summary>How long it was open, in seconds.</summary>
    public float ScreenTime;
}

/// <summary>An item of the mailbox has been claimed.</summary>
public struct MailboxItemClaimedEvent
{
    /// <summary>How long the item was on screen, in seconds.</summary>
    public float ScreenTime;

    public string NotificationGUID;

    /// <summary>A currency code or a catalogue item; empty when the item holds no reward.</summary>
    public string RewardId;

    public int RewardAmount;
}

/// <summary>The player has accepted a life from a friend.</summary>
public struct GiftedLifeAcceptedEvent;

/// <summary>A friend has been asked for a life.</summary>
public struct GiftedLifeRequestedEvent;

/// <summary>A life has been sent to a friend.</summary>
public struct GiftedLifeSentEvent;

/// <summary>The player invites friends.</summary>
public struct SocialInviteEvent;
