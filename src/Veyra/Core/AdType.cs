namespace Veyra.Core;

/// <summary>Kinds of advertisements.</summary>
[Flags]
public enum AdType
{
    RewardedVideo = 1,
    Interstitial = 2,
    Banner = 4,
    Offerwall = 8,
}

/// <summary>The places that ask for an advertisement.</summary>
public enum AdPlacement
{
    StoreHardCurrencyReward = 0,
    Match3DoubleReward = 1,
    DailyRewardDoubleReward = 2,
    Match3EORInterstitial = 3,
}
