namespace Veyra.Events;

/// <summary>A section of the tutorial begins.</summary>
public struct StartedFTUEEvent
{
    /// <summary>The section's name.</summary>
    public string FTUESectionId;

    /// <summary>The section's number, which is no position.</summary>
    public int FTUESectionIndex;
}
