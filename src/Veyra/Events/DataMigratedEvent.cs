namespace Veyra.Events;

/// <summary>The player has claimed the compensation for the move to the current save format.</summary>
public struct DataMigratedEvent
{
    /// <summary>Credits granted.</summary>
    public int hcValue;

    /// <summary>Coins granted.</summary>
    public int scValue;

    public string version;
}
