namespace Veyra.Events;

/// <summary>The jury meter has reached its new value.</summary>
public struct JuryMeterChangeCompleteEvent
{
    /// <summary>From 0 to 1.</summary>
    public float NewValue;
}
