namespace Veyra.Events;

/// <summary>More letters of the dialogue line have become visible.</summary>
public struct DialogueCharacterFadeInEvent;
