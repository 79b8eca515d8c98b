namespace Veyra.Events;

/// <summary>The dialogue box shows a line or a speaker's name.</summary>
public struct DialogueBoxOpenedEvent;
