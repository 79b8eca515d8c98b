using Veyra.Match3;

namespace Veyra.Events;

/// <summary>Sums up a level when it ends, or when the player leaves it unfinished (<see cref="Match3GameState.InProgress"/>).</summary>
public struct LevelCompleteEvent
{
    public Match3GameState CompleteState;

    /// <summary>The player's story level before any progress is applied.</summary>
    public int LevelIndex;

    public int EndlessIndex;

    /// <summary>The level that <see cref="EndlessIndex"/> stands for; 0 outside endless mode.</summary>
    public int EndlessRealLevelIndex;

    public bool IsEndlessMode;

    /// <summary>1 for a won endless level.</summary>
    public int CrownsEarned;

    /// <summary>The player's competition score with this level's crown.</summary>
    public int CrownsTotal;

    /// <summary>Points for the cascade event from this level.</summary>
    public int CascadePoints;

    /// <summary>The player's points in the cascade event, these included.</summary>
    public int TotalCascadePoints;

    /// <summary>The seed of the board's random stream.</summary>
    public uint LevelSeed;

    /// <summary>Counted, as bombs are, until the first end of the round: a continue adds nothing.</summary>
    public int TotalShuffles;

    /// <summary><see cref="int.MaxValue"/> for a level without a limit.</summary>
    public int TurnsRemaining;

    public int TurnsTaken;

    /// <summary>The boosters used before the level: their <see cref="Veyra.Core.BoosterType"/> values, combined by OR.</summary>
    public int AppliedBoosters;

    /// <summary>Those that were paid for.</summary>
    public int ContinuesUsed;

    public int HomingBombsTriggered;
    public int RocketBombsTriggered;
    public int LargeBombsTriggered;
    public int RainbowBombsTriggered;

    /// <summary>Coins that the level awards; 0 unless it was won.</summary>
    public int EORCoinsEarned;

    /// <summary>Whether the level counts as started: always once it has ended, else when it has taken a life.</summary>
    public bool LevelStarted;

    /// <summary>Summed over all goals.</summary>
    public int GoalPiecesRemaining;

    public bool EasyModeEnabled;

    /// <summary>Unscaled seconds since the level began.</summary>
    public float ScreenTime;

    /// <summary>Counted, as the next two are, since the level began or was last continued.</summary>
    public int HeelBoostersUsed;

    public int SpiralBoostersUsed;
    public int WildcardBoostersUsed;

    /// <summary>The win streak that was at stake.</summary>
    public int LossAversionStreak;

    /// <summary>The name of the level's difficulty; empty when no level is loaded.</summary>
    public string difficulty;
}
