namespace Veyra.Events;

/// <summary>An attempt at a level begins. A continue is no new attempt.</summary>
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
