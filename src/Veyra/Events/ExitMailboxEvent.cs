namespace Veyra.Events;

/// <summary>The mailbox has been closed.</summary>
public struct ExitMailboxEvent
{
    /// <summary>Seconds that it was open.</summary>
    public float ScreenTime;
}
