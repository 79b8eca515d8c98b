namespace Veyra.Events;

/// <summary>The mailbox has been opened.</summary>
public struct EnteredMailboxEvent;
