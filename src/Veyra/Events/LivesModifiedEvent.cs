namespace Veyra.Events;

/// <summary>The number of lives has changed.</summary>
public struct LivesModifiedEvent
{
    /// <summary>True for a refill that was bought, false for a life that a level took.</summary>
    public bool wasInvokedViaServer;

    /// <summary>"Lost Match3 Level" or "Purchase to Refill".</summary>
    public string reason;
}
