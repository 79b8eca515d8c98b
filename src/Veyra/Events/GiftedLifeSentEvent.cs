namespace Veyra.Events;

/// <summary>A life has been sent to a friend.</summary>
public struct GiftedLifeSentEvent;
