namespace Veyra.Events;

/// <summary>A later step of a tutorial section begins; the first is not told.</summary>
public struct StartedFTUEStepEvent
{
    /// <summary>The section's name.</summary>
    public string FTUESectionId;

    /// <summary>The section's number, which is no position.</summary>
    public int FTUESectionIndex;

    /// <summary>Counted from 0.</summary>
    public int FTUEStepIndex;
}
