namespace Veyra.Core;

/// <summary>The weekly competition in endless levels.</summary>
public sealed class EndlessModeSettings
{
    /// <summary>The first levels are for learning, and are never played here.</summary>
    public const int AutoIgnoredLevels = 20;

    public bool EndlessModeEnabled = true;
    public int LeaderboardLockVersion = -1;

    /// <summary>Medals for winning a level.</summary>
    public int BaseCrowns;

    public int CrownsPerRemainingAttempt;
    public int MaxCrowns;
    public int CanClaimRewardVersion = -1;

    /// <summary>The endless levels at which the difficulty increases.</summary>
    public int[]? DifficultyLevels;

    /// <summary>Match-3 levels that never come up.</summary>
    public int[]? IgnoredLevels;

    /// <summary>Match-3 levels for a breather.</summary>
    public int[]? EasyLevels;

    /// <summary>Levels between two easy ones.</summary>
    public int EasyLevelGap = 4;

    /// <summary>Seconds until the leaderboard is fetched again.</summary>
    public int CompetitionLeaderboardRefreshCooldown = 600;

    /// <summary>How many times the difficulty has increased by an endless level.</summary>
    public int GetDifficultyIncrease(int levelID) => DifficultyLevels is { Length: > 0 } steps
        ? steps.Count(step => step <= levelID)
        : throw new InvalidOperationException("Difficulty levels for endless mode have not been setup in server settings!");
}
