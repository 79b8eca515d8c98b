using Veyra.Match3;

namespace Veyra.Events;

/// <summary>An attempt at a level begins. A continue isn't a new attempt.</summary>
public struct NewLevelStartedEvent
{
    /// <summary>The player's story level.</summary>
    public int LevelIndex;

    /// <summary>The seed of the board's random stream.</summary>
    public uint LevelSeed;

    /// <summary>The boosters used before the level: their <see cref="Veyra.Core.BoosterType"/> values, combined by OR.</summary>
    public int AppliedBoosters;

    public bool EasyModeEnabled;

    /// <summary><see cref="int.MaxValue"/> for a level without a limit.</summary>
    public int LevelTurns;

    /// <summary>Summed over all goals.</summary>
    public int GoalPiecesRemaining;

    /// <summary>The player's win streak.</summary>
    public int LossAversionStreak;

    /// <summary>The player's points in the cascade event.</summary>
    public int TotalCascadePoints;

    /// <summary>The name of the level's difficulty; empty when no level is loaded.</summary>
    public string difficulty;

    public int EndlessIndex;

    /// <summary>The level that <see cref="EndlessIndex"/> stands for; 0 outside endless mode.</summary>
    public int EndlessRealLevelIndex;

    public bool IsEndlessMode;
}

/// <summary>A level's board is now in the scene.</summary>
public struct LevelBoardCreatedEvent;

/// <summary>A level's board is gone from the scene.</summary>
public struct LevelBoardDestroyedEvent;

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

    /// <summary>The player's competition score, including this level's medal.</summary>
    public int CrownsTotal;

    /// <summary>Points for the cascade event from this level.</summary>
    public int CascadePoints;

    /// <summary>The player's points in the cascade event, these included.</summary>
    public int TotalCascadePoints;

    /// <summary>The seed of the board's random stream.</summary>
    public uint LevelSeed;

    /// <summary>Like the bombs, counted until the round first ends: a continue adds nothing.</summary>
    public int TotalShuffles;

    /// <summary><see cref="int.MaxValue"/> for a level without a limit.</summary>
    public int TurnsRemaining;

    public int TurnsTaken;

    /// <summary>The boosters used before the level: their <see cref="Veyra.Core.BoosterType"/> values, combined by OR.</summary>
    public int AppliedBoosters;

    /// <summary>Paid continues only.</summary>
    public int ContinuesUsed;

    public int HomingBombsTriggered;
    public int RocketBombsTriggered;
    public int LargeBombsTriggered;
    public int RainbowBombsTriggered;

    /// <summary>Coins that the level awards; 0 unless it was won.</summary>
    public int EORCoinsEarned;

    /// <summary>Whether the level counts as started: always once it has ended, otherwise only if it has cost a life.</summary>
    public bool LevelStarted;

    /// <summary>Summed over all goals.</summary>
    public int GoalPiecesRemaining;

    public bool EasyModeEnabled;

    /// <summary>Unscaled seconds since the level began.</summary>
    public float ScreenTime;

    /// <summary>Like the next two, counted since the level began or was last continued.</summary>
    public int HeelBoostersUsed;

    public int SpiralBoostersUsed;
    public int WildcardBoostersUsed;

    /// <summary>The win streak that was at stake.</summary>
    public int LossAversionStreak;

    /// <summary>The name of the level's difficulty; empty when no level is loaded.</summary>
    public string difficulty;
}

/// <summary>The player continues a lost level.</summary>
public struct LevelContinuedEvent
{
    /// <summary>The configured price in credits, even when this continue was free.</summary>
    public int ContinueCost;
}

/// <summary>Play begins, or resumes after a continue.</summary>
public struct LevelStartedEvent;

/// <summary>Takes the player from the home screen into the next level.</summary>
public struct StartNextLevel;

/// <summary>Coins have been added to the level's coin counter.</summary>
public struct EORCashIncrementedEvent;

/// <summary>A counter has counted up one step.</summary>
public struct EORCashTickEvent;

/// <summary>The level is won and the end-of-round phase begins.</summary>
public struct EORStartedEvent;

/// <summary>The success callout of the end of round is about to be shown.</summary>
public struct EORSuccessCalloutShownEvent;

/// <summary>The end-of-round bonus has placed one more bomb.</summary>
public struct EORTileSpawnedEvent;

/// <summary>A callout of praise has appeared.</summary>
public struct Match3CalloutShownEvent
{
    /// <summary>From 1 to 5.</summary>
    public int IntensityLevel;
}

/// <summary>The player has switched between swapping and tapping tiles.</summary>
public struct Match3ControlSchemeChangedEvent;
