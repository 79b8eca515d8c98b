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
