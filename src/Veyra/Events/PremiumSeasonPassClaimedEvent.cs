namespace Veyra.Events;

/// <summary>The bought season pass has been claimed.</summary>
public struct PremiumSeasonPassClaimedEvent;
