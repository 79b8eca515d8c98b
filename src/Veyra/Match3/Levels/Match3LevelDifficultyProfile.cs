namespace Veyra.Match3;

/// <summary>How a level fared when it was played many times.</summary>
public class Match3LevelDifficultyProfile
{
    /// <summary>The turns that each won game took.</summary>
    public List<int> CompletedTurnSamples = [];

    public int RunGames;
    public int TotalShuffles;
    public int TotalTilesDestroyed;

    /// <summary>Games given up because they took too long.</summary>
    public int DNFMaxTurnsCount;

    /// <summary>Games given up because no move was left.</summary>
    public int DNFUncompletable;

    /// <summary>The <see cref="Match3Level.LayoutHash"/> of the level that was played.</summary>
    public int LevelLayoutHash;

    public int LiveUsersWinCount;
    public int LiveUsersLossCount;
}
