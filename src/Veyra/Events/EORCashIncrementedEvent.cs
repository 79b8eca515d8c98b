namespace Veyra.Events;

/// <summary>Coins have been added to the level's coin counter.</summary>
public struct EORCashIncrementedEvent;
