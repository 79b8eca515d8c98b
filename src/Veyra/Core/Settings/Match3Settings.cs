using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>The match-3 settings that the back end controls.</summary>
public class Match3Settings
{
    /// <summary>The price of each further continue of one level.</summary>
    public List<Match3ContinueCost> ContinueCosts = [];

    /// <summary>The countdown next to the offer of more moves, in seconds, if its screen has one.</summary>
    public float TimeToPressContinue;

    public bool AllowMovesWhileCascading;

    public int CompleteLevelCoins;

    /// <summary>Coins for each bomb that explodes in the end-of-round bonus.</summary>
    public int EORCoinsPerHomingBomb;
    public int EORCoinsPerRocket;
    public int EORCoinsPerLargeBomb;
    public int EORCoinsPerRainbowBomb;

    /// <summary>How many remaining turns make one bomb of the bonus.</summary>
    public int TurnsPerEORBomb;

    /// <summary>Pieces that each booster puts on the board before a level.</summary>
    public int HomingBoosterSpawnCount;
    public int RocketBoosterSpawnCount;
    public int BombBoosterSpawnCount;
    public int RainbowBombBoosterSpawnCount;

    /// <summary>In easy mode, how many pieces a spawner creates between the matches it arranges.</summary>
    public int EasyModeAutoMatches = 10;

    /// <summary>How many losses in a row turn on easy mode.</summary>
    public int ConcurrentLossesUntilEasyMode = 5;

    /// <summary>After how many hours away the player's next level is in easy mode.</summary>
    public int HoursGoneUntilEasyMode = 48;

    public string ThreeHeelsBundleId = "vx_bundle_3heels";
    public string ThreeSpiralBombsBundleId = "vx_bundle_3spiralbombs";
    public string ThreeWildcardsBundleId = "vx_bundle_3wildcards";

    /// <summary>The level from which winning streaks are rewarded.</summary>
    public int EnableStreakBonusLevel = 10;

    public int HeelBoosterUnlockLevel = 7;
    public int WildcardBoosterUnlockLevel = 37;
    public int SpiralBoosterUnlockLevel = 42;

    /// <summary>One for each step of a streak.</summary>
    public List<StreakReward> StreakRewards = [];

    public List<LevelReward> LevelRewards = [];

    /// <summary>Levels to download instead of using the packaged ones.</summary>
    public List<RemoteLevel> RemoteLevels = [];

    /// <summary>The same counts for players who test weaker boosters.</summary>
    public int ABTestRocketBoosterSpawnCount = 1;
    public int ABTestBombBoosterSpawnCount = 1;
    public int ABTestRainbowBoosterSpawnCount = 1;
    public int ABTestHomingBoosterSpawnCount = 1;

    public int RewardDoublerRequiredLevel = 12;

    /// <summary>The replacement for a level, if any: the entry for the player's variant, or else the general one.</summary>
    public RemoteLevel? GetRemoteLevelOverride(int levelIndex)
    {
        string? variant = Service.TryGet<IRemoteConfigService>()?.ConfigValues.GetValueOrDefault("match3_level_variant").StringValue;
        return (string.IsNullOrEmpty(variant) ? null : Find(variant)) ?? Find("");

        RemoteLevel? Find(string variant) =>
            RemoteLevels.Find(level => level.LevelIndex == levelIndex && (level.VariantInfo ?? "") == variant);
    }

    public class LevelReward
    {
        public int LevelIndex;
        public Reward? Reward;
    }

    /// <summary>A downloaded level that replaces the packaged one.</summary>
    public class RemoteLevel
    {
        public int LevelIndex;

        /// <summary>The address of the level's file.</summary>
        public string DownloadPath = "";

        /// <summary>The test group that gets it; empty for everybody.</summary>
        public string VariantInfo = "";
    }

    /// <summary>What a winning streak adds to the next level.</summary>
    public class StreakReward
    {
        /// <summary>Ids of items.</summary>
        public string[] Items = [];

        public int ExtraTurns;
    }
}

/// <summary>The price of continuing a lost level, and what it includes.</summary>
public class Match3ContinueCost
{
    /// <summary>In credits.</summary>
    public int ContinueCost;

    public int ExtraMoves = 5;

    public List<ContinueBooster> ContinueBoosters = [];

    public struct ContinueBooster
    {
        public BoosterType Type;
        public int Amount;
    }
}
