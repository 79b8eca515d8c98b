namespace Veyra.Events;

/// <summary>An item of the mailbox has been claimed.</summary>
public struct MailboxItemClaimedEvent
{
    /// <summary>Seconds that the item was on the screen.</summary>
    public float ScreenTime;

    public string NotificationGUID;

    /// <summary>A currency code or a catalogue item; empty when the item holds no reward.</summary>
    public string RewardId;

    public int RewardAmount;
}
