using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Ads;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Store;

public interface IStoreDailyRewardService : IService
{
    bool DailyRewardAvailable { get; }

    /// <summary>When the next gift becomes available, by the server's clock.</summary>
    DateTime DailyRewardRechargeTime { get; }
}

/// <summary>The store's two gifts of credits: one each day, and one every few hours for an advertisement.</summary>
[DependsOn(typeof(ServerService))]
public sealed class StoreDailyRewardService : IStoreDailyRewardService
{
    /// <summary>Less than a day, so that whoever comes at the same hour each day never has to wait.</summary>
    static readonly TimeSpan DailyRecharge = new(22, 30, 0);

    readonly PressGuard claiming = new();

    public int RewardAmount => Settings.InStoreDailyRewardAmount;

    public DateTime DailyRewardRechargeTime => Record.LastStoreRewardUTC + DailyRecharge;

    public bool DailyRewardAvailable => Now > DailyRewardRechargeTime;

    /// <summary>Whether the store has the second gift at all.</summary>
    public bool AdRewardEnabled => Service.Get<IRemoteConfigService>().RemoteConfigValueEquals("daily_gift_rv_available", true, true);

    public DateTime AdRewardRechargeTime => Record.LastAdUTC.AddMinutes(Settings.StoreRewardAdRechargeTime);

    public bool AdRewardAvailable => Now > AdRewardRechargeTime && AdRewardEnabled;

    static DailyRewardsSettings Settings => VeyraServerSettings.Settings.DailyRewardSettings;

    static UserDailyReward Record => ServerService.User.SecondaryData.DailyReward;

    static DateTime Now => ServerService.Server.ServerTimeUTCNow;

    /// <returns>Whether it was paid.</returns>
    public async Task<bool> ClaimDailyReward()
    {
        if (!DailyRewardAvailable || !await Claim(forAd: false) || DailyRewardAvailable) return false;
        EventManager.Fire(this, new StoreDailyRewardClaimedEvent());
        return true;
    }

    /// <summary>Shows an advertisement, and claims the gift if it was watched to its end.</summary>
    /// <returns>Whether it was paid.</returns>
    public async Task<bool> ClaimAdReward()
    {
        if (!AdRewardAvailable || !await Claim(forAd: true) || AdRewardAvailable) return false;
        EventManager.Fire(this, new StoreDailyRewardAdClaimedEvent());
        return true;
    }

    /// <returns>Whether the server was asked.</returns>
    Task<bool> Claim(bool forAd) => claiming.TryAsync(async () =>
    {
        if (forAd && !await Service.Get<IVeyraAdsService>().ShowRewardAd(AdPlacement.StoreHardCurrencyReward)) return false;

        // The answer replaces the secondary data, including any unsaved changes.
        await AsyncCall.TrySaveProgress(() => ServerService.User.SaveSecondaryDataAsync("Store daily reward"));
        await CloudFunction.Run("Entity-ClaimStoreDailyReward", new() { ["watchedAd"] = forAd });
        return true;
    });
}
