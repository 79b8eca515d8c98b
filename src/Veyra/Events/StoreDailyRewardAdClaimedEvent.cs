namespace Veyra.Events;

/// <summary>The store's daily reward for watching an ad was claimed.</summary>
public struct StoreDailyRewardAdClaimedEvent;
