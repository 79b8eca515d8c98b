namespace Veyra.Events;

/// <summary>A callout of praise has appeared.</summary>
public struct Match3CalloutShownEvent
{
    /// <summary>From 1 to 5.</summary>
    public int IntensityLevel;
}
