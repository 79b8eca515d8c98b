namespace Veyra.Events;

/// <summary>The gift for new players has been claimed.</summary>
public struct PreWarmerClaimedEvent;
