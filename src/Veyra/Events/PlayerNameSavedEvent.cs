namespace Veyra.Events;

/// <summary>The player's name has been saved.</summary>
public struct PlayerNameSavedEvent;
