namespace Veyra.Events;

/// <summary>Takes the player from the home screen into the next level.</summary>
public struct StartNextLevel;
