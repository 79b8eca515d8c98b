using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Scripts;
using Veyra.Server;

namespace Veyra.Services;

/// <summary>The present for coming back: which is next, whether it is due, and taking it. Only the server moves the calendar on.</summary>
public sealed class DailyRewardsService : IService
{
    public static UserDailyReward UserDailyRewards => ServerService.User.SecondaryData.DailyReward;

    public static Reward[] DailyRewards => VeyraServerSettings.Settings.DailyRewardSettings.Rewards;

    /// <summary>In spans of 24 hours of the server's clock, not in days of the calendar.</summary>
    public double DaysSinceLastClaim => (ServerService.ServerTimeUTCNow - UserDailyRewards.LastRewardClaimedUTC).TotalDays;

    public bool HasClaimableDailyReward() =>
        DaysSinceLastClaim >= 1 && EmbeddedScriptService.ExecuteCustom<bool>("DailyRewardsEnabled") && GetNextDailyReward(out _) != null;

    /// <summary>The next one that the player can receive, round the calendar; null and -1 where there is none.</summary>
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
        // The answer replaces the secondary data, and would take with it what isn't saved.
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
