namespace Veyra.Events;

/// <summary>Stars fly to a task that they pay for.</summary>
public struct StarSpendFlyoutEvent
{
    /// <summary>How many fly together.</summary>
    public int StarPFXCount;
}
