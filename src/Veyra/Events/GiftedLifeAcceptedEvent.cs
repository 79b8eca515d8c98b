namespace Veyra.Events;

/// <summary>A life that a friend sent has been taken.</summary>
public struct GiftedLifeAcceptedEvent;
