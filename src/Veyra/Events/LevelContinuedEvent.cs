namespace Veyra.Events;

/// <summary>The player goes on with a lost level.</summary>
public struct LevelContinuedEvent
{
    /// <summary>The price in credits as configured, also when this continue was free.</summary>
    public int ContinueCost;
}
