namespace Veyra.Events;

/// <summary>The store is open.</summary>
public struct StoreMenuOpenedEvent;
