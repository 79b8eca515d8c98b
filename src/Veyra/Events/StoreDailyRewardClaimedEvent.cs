namespace Veyra.Events;

/// <summary>The store's free daily reward was claimed.</summary>
public struct StoreDailyRewardClaimedEvent;
