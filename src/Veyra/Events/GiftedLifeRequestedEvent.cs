namespace Veyra.Events;

/// <summary>A friend has been asked for a life.</summary>
public struct GiftedLifeRequestedEvent;
