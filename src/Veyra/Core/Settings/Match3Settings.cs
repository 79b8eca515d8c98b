using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>What the back end tunes about match-3 levels.</summary>
public class Match3Settings
{
    /// <summary>The price of each further continue of one level.</summary>
    public List<Match3ContinueCost> ContinueCosts = [];

    /// <summary>Seconds that are counted down beside the offer of more moves, where its screen has a place for them.</summary>
    public float TimeToPressContinue;

    public bool AllowMovesWhileCascading;

    public int CompleteLevelCoins;

    /// <summary>Coins for each bomb that goes off in the end-of-round bonus.</summary>
    public int EORCoinsPerHomingBomb;
    public int EORCoinsPerRocket;
    public int EORCoinsPerLargeBomb;
    public int EORCoinsPerRainbowBomb;

    /// <summary>How many turns that are left make one bomb of the bonus.</summary>
    public int TurnsPerEORBomb;

    /// <summary>Pieces that each booster puts on the board before a level.</summary>
    public int HomingBoosterSpawnCount;
    public int RocketBoosterSpawnCount;
    public int BombBoosterSpawnCount;
    public int RainbowBombBoosterSpawnCount;

    /// <summary>In easy mode, how many pieces a spawner makes between two matches that it brings about.</summary>
    public int EasyModeAutoMatches = 10;

    /// <summary>Easy mode is on after so many losses in a row.</summary>
    public int ConcurrentLossesUntilEasyMode = 5;

    /// <summary>Whoever was away for so long plays the next level in easy mode.</summary>
    public int HoursGoneUntilEasyMode = 48;

    public string ThreeHeelsBundleId = "vx_bundle_3heels";
    public string ThreeSpiralBombsBundleId = "vx_bundle_3spiralbombs";
    public string ThreeWildcardsBundleId = "vx_bundle_3wildcards";

    /// <summary>The level from which wins in a row are rewarded.</summary>
    public int EnableStreakBonusLevel = 10;

    public int HeelBoosterUnlockLevel = 7;
    public int WildcardBoosterUnlockLevel = 37;
    public int SpiralBoosterUnlockLevel = 42;

    /// <summary>One for each step of a streak.</summary>
    public List<StreakReward> StreakRewards = [];

    public List<LevelReward> LevelRewards = [];

    /// <summary>Levels that are loaded from elsewhere.</summary>
    public List<RemoteLevel> RemoteLevels = [];

    /// <summary>The same counts for players who test weaker boosters.</summary>
    public int ABTestRocketBoosterSpawnCount = 1;
    public int ABTestBombBoosterSpawnCount = 1;
    public int ABTestRainbowBoosterSpawnCount = 1;
    public int ABTestHomingBoosterSpawnCount = 1;

    public int RewardDoublerRequiredLevel = 12;

    /// <summary>What to load in a level's place, if anything: the entry of the player's variant, else the plain one.</summary>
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

    /// <summary>A level that is loaded in place of the packaged one.</summary>
    public class RemoteLevel
    {
        public int LevelIndex;

        /// <summary>The address of the level's file.</summary>
        public string DownloadPath = "";

        /// <summary>The test group that gets it; empty for everybody.</summary>
        public string VariantInfo = "";
    }

    /// <summary>What a win streak gives for the next level.</summary>
    public class StreakReward
    {
        /// <summary>Ids of items.</summary>
        public string[] Items = [];

        public int ExtraTurns;
    }
}

/// <summary>What it costs to go on with a lost level, and what comes with it.</summary>
public class Match3ContinueCost
{
    /// <summary>In the currency that is bought.</summary>
    public int ContinueCost;

    public int ExtraMoves = 5;

    public List<ContinueBooster> ContinueBoosters = [];

    public struct ContinueBooster
    {
        public BoosterType Type;
        public int Amount;
    }
}
