namespace Veyra.Core;

/// <summary>The places that ask for an advertisement.</summary>
public enum AdPlacement
{
    StoreHardCurrencyReward = 0,
    Match3DoubleReward = 1,
    DailyRewardDoubleReward = 2,
    Match3EORInterstitial = 3,
}
