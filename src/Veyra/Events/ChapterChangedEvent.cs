namespace Veyra.Events;

/// <summary>The player's story branch has moved to another chapter, which the player record already holds.</summary>
public struct ChapterChangedEvent;
