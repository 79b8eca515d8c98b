namespace Veyra.Match3;

/// <summary>How a level stands, or ended.</summary>
public enum Match3GameState
{
    InProgress = 0,
    GameLost = 1,
    GameWon = 2,
    GameError = 3,
}
