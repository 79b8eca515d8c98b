namespace Veyra.Events;

/// <summary>The store closes, or a popup of results makes sure that it is closed.</summary>
public struct StoreMenuClosedEvent;
