using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Scripts;
using Veyra.Server;

namespace Veyra.Services;

/// <summary>The daily reward: which is next, whether it is due, and claiming it. Only the server advances the calendar.</summary>
public sealed class DailyRewardsService : IService
{
    public static UserDailyReward UserDailyRewards => ServerService.User.SecondaryData.DailyReward;

    public static Reward[] DailyRewards => VeyraServerSettings.Settings.DailyRewardSettings.Rewards;

    /// <summary>In periods of 24 hours by the server's clock, not in calendar days.</summary>
    public double DaysSinceLastClaim => (ServerService.ServerTimeUTCNow - UserDailyRewards.LastRewardClaimedUTC).TotalDays;

    public bool HasClaimableDailyReward() =>
        DaysSinceLastClaim >= 1 && EmbeddedScriptService.ExecuteCustom<bool>("DailyRewardsEnabled") && GetNextDailyReward(out _) != null;

    /// <summary>The next one that the player can receive, wrapping round the calendar; null and -1 if there is none.</summary>
    public Reward? GetNextDailyReward(out int rewardIndex)
    {
        var rewards = DailyRewards;
        int start = UserDailyRewards.NextRewardIndex is >= 0 and var next && next < rewards.Length ? next : 0;
        for (int i = 0; i < rewards.Length; i++)
        {
            rewardIndex = (start + i) % rewards.Length;
            if (UserCanReceiveReward(rewards[rewardIndex])) return rewards[rewardIndex];
        }
        rewardIndex = -1;
        return null;
    }

    public bool UserCanReceiveReward(Reward reward) => reward.Type switch
    {
        RewardType.Currency => reward is { Amount: > 0, Id: Currency.CoinsCode or Currency.CoinTokensCode },
        RewardType.Item =>
            ServerService.GetCatalogItem(reward.Id) is { } item && (item.Stacks || !ServerService.User.OwnsItem(item.ItemId)),
        _ => false,
    };

    public async Task<Reward?> ClaimDailyReward(bool doubleRewards)
    {
        if (GetNextDailyReward(out int index) is not { } reward) return null;
        int daysAbsent = (int)DaysSinceLastClaim;
        // The answer replaces the secondary data, so unsaved changes would be lost.
        await ServerService.User.SaveSecondaryDataAsync("Before the daily reward");
        await ServerService.User.RunGenericUpdateServerScript("Entity-ClaimDailyReward", new()
        {
            ["rewardIndex"] = index,
            ["catalogVersion"] = ServerService.Server.CatalogVersion,
            ["doubleRewards"] = doubleRewards,
        });
        EventManager.Fire(this, new DailyRewardClaimedEvent
        {
            DaysAbsent = daysAbsent,
            DailyRewardIndex = index,
            RewardId = reward.Id,
            IsCurrency = reward.Type == RewardType.Currency,
            CurrencyAmount = reward.Amount,
        });
        return reward;
    }
}
