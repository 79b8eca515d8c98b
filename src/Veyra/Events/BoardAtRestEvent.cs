namespace Veyra.Events;

/// <summary>The board has come to rest and waits for the player's move. The combo count of the move is still there.</summary>
public struct BoardAtRestEvent;
