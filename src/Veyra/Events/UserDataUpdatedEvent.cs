namespace Veyra.Events;

/// <summary>Something in the player's record has changed.</summary>
public struct UserDataUpdatedEvent;
