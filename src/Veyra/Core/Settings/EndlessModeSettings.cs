namespace Veyra.Core;

/// <summary>The weekly competition in levels without end.</summary>
public sealed class EndlessModeSettings
{
    /// <summary>The first levels teach, and are never played here.</summary>
    public const int AutoIgnoredLevels = 20;

    public bool EndlessModeEnabled = true;
    public int LeaderboardLockVersion = -1;

    /// <summary>Crowns for a level that is won.</summary>
    public int BaseCrowns;

    public int CrownsPerRemainingAttempt;
    public int MaxCrowns;
    public int CanClaimRewardVersion = -1;

    /// <summary>The numbers of the endless levels at which it becomes harder.</summary>
    public int[]? DifficultyLevels;

    /// <summary>Match-3 levels that never come up.</summary>
    public int[]? IgnoredLevels;

    /// <summary>Match-3 levels to breathe at.</summary>
    public int[]? EasyLevels;

    /// <summary>Levels between two easy ones.</summary>
    public int EasyLevelGap = 4;

    /// <summary>Seconds until the leaderboard is fetched again.</summary>
    public int CompetitionLeaderboardRefreshCooldown = 600;

    /// <summary>How many times it has become harder by an endless level.</summary>
    public int GetDifficultyIncrease(int levelID) => DifficultyLevels is { Length: > 0 } steps
        ? steps.Count(step => step <= levelID)
        : throw new InvalidOperationException("Difficulty levels for endless mode have not been setup in server settings!");
}
