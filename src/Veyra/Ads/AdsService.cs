using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Ads;

/// <summary>Advertisements: those that the player asks for to earn something, and those between levels.</summary>
public interface IVeyraAdsService : IService
{
    bool RewardAdReady(AdPlacement _placement);

    /// <returns>Whether the reward was earned.</returns>
    Task<bool> ShowRewardAd(AdPlacement _placement);

    bool InterstitialAdAvailable(AdPlacement _placement);

    /// <returns>Whether one was shown; it has closed by then.</returns>
    Task<bool> ShowInterstitialAd(AdPlacement _placement);
}

// PENDING(store): the house notice. Until it is there, nothing can be shown.
public sealed class AdsService : IVeyraAdsService
{
    public bool RewardAdReady(AdPlacement _placement) => false;

    public bool InterstitialAdAvailable(AdPlacement _placement) => false;

    public Task<bool> ShowRewardAd(AdPlacement _placement) => Refuse(AdType.RewardedVideo, _placement);

    public Task<bool> ShowInterstitialAd(AdPlacement _placement) => Refuse(AdType.Interstitial, _placement);

    Task<bool> Refuse(AdType _type, AdPlacement _placement)
    {
        EventManager.Fire(this, new AdFinishedEvent { AdType = _type, Successful = _type == AdType.Interstitial, AdPlacement = _placement });
        return Task.FromResult(false);
    }
}
