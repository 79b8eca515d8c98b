namespace Veyra.Events;

/// <summary>The player has opened the store.</summary>
public struct NavigatedToStoreEvent
{
    /// <summary>"HubWorld Header" or "Recharge Lives".</summary>
    public string SourceScreen;
}
