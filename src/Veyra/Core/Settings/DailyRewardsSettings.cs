namespace Veyra.Core;

/// <summary>What the player gets for coming back.</summary>
public sealed class DailyRewardsSettings
{
    public int RewardsAvailableAtChapter = 1;
    public int RewardsAvailableAtLevel = 5;

    /// <summary>One for each day.</summary>
    public Reward[] Rewards = [];

    /// <summary>For the 7th, 14th, 21st and 30th day.</summary>
    public Reward[] MilestoneRewards = [];

    /// <summary>Coins that the store gives away each day.</summary>
    public int InStoreDailyRewardAmount = 100;

    /// <summary>Minutes until the store offers the next advertisement for a reward.</summary>
    public int StoreRewardAdRechargeTime = 240;
}
