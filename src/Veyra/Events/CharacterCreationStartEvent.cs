namespace Veyra.Events;

/// <summary>A new player begins to create the character.</summary>
public struct CharacterCreationStartEvent;
