namespace Veyra.Match3;

/// <summary>Why a game that nobody watched ended without a win.</summary>
public enum LoseReason
{
    None = 0,
    NoMovesOnBoardAfterShuffle = 1,
    UnableFindMove = 2,
    SurpassedMaxAllowedMoves = 3,
    Error = 4,
}
