using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.Sound;

namespace Veyra.Ads;

/// <summary>Advertisements: those that the player watches for a reward, and those between levels.</summary>
public interface IVeyraAdsService : IService
{
    bool RewardAdReady(AdPlacement placement);

    /// <returns>Whether the reward was earned.</returns>
    Task<bool> ShowRewardAd(AdPlacement placement);

    bool InterstitialAdAvailable(AdPlacement placement);

    /// <returns>Whether one was shown. By then, it has closed.</returns>
    Task<bool> ShowInterstitialAd(AdPlacement placement);
}

/// <summary>There is no advertising network: every advertisement is replaced by a notice of our own.</summary>
public sealed class AdsService : IVeyraAdsService
{
    /// <summary>In unscaled seconds. The start of the game counts as one, so that nobody is greeted with an advertisement.</summary>
    double lastAdEnded;

    bool isShowing;

    static IRemoteConfigService RemoteConfig => Service.Get<IRemoteConfigService>();

    public bool RewardAdReady(AdPlacement placement) => !isShowing;

    public async Task<bool> ShowRewardAd(AdPlacement placement)
    {
        bool earned = !isShowing && await Show(AdType.RewardedVideo, placement);
        EventManager.Fire(this, new AdFinishedEvent { AdType = AdType.RewardedVideo, Successful = earned, AdPlacement = placement });
        return earned;
    }

    public bool InterstitialAdAvailable(AdPlacement placement)
    {
        if (isShowing || !RemoteConfig.RemoteConfigValueEquals("interstitial_ads_enabled", true, false)) return false;
        var (settings, user) = (VeyraServerSettings.Settings.AdSettings, ServerService.User);
        bool hasPaid = BackendAuthenticationAdapter.TotalUSDSpent > 0
            || user.CoreData.TotalCoinTokensPurchased >= settings.MinCoinTokensPurchasedToDisableInterstitials;
        bool isNew = (ServerService.ServerTimeUTCNow - user.UserData.Created).Days < settings.DaysFromUserCreationTriggeringInterstitials;
        if (hasPaid || isNew || settings.InterstitialExcludedCountries.Contains(NativeSystemLocale.GetLocale())) return false;
        return CooldownSeconds(settings, user.CurrentMatch3Level) is >= 0 and var cooldown && Clock.UnscaledTime - lastAdEnded >= cooldown;
    }

    public async Task<bool> ShowInterstitialAd(AdPlacement placement)
    {
        bool shown = !isShowing;
        if (shown) await Show(AdType.Interstitial, placement);
        EventManager.Fire(this, new AdFinishedEvent { AdType = AdType.Interstitial, Successful = true, AdPlacement = placement });
        return shown;
    }

    /// <summary>
    /// One remote value for all levels, otherwise the settings' table. Negative if neither has a value: no advertisements.
    /// </summary>
    static long CooldownSeconds(AdSettings settings, int level)
    {
        var values = RemoteConfig.ConfigValues;
        if (values.TryGetValue("interstitial_ads_level_cooldown", out var seconds) && seconds.LongValue >= 0) return seconds.LongValue;
        string? variant = values.GetValueOrDefault("interstitial_ads_level_cooldown_variant").StringValue;
        return settings.GetInterstitialAdCooldownVariant(variant)?.GetCooldownSeconds(level) ?? -1;
    }

    /// <returns>Whether it was watched to the end.</returns>
    async Task<bool> Show(AdType type, AdPlacement placement)
    {
        var audio = Service.Get<IAudioService>();
        var notice = Service.Get<UIPanelService>().GetPanel<PNL_HouseNotice>();
        isShowing = audio.IsMuted = true;
        try
        {
            EventManager.Fire(this, new AdOpenedEvent { AdType = type, AdPlacement = placement });
            return await notice.ShowPopupOnTopAsync() == UIPanel.PopupResult_Confirm;
        }
        finally
        {
            isShowing = audio.IsMuted = false;
            lastAdEnded = Clock.UnscaledTime;
        }
    }
}
