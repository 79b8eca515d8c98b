namespace Veyra.Events;

/// <summary>A tutorial section has run to its end.</summary>
public struct CompletedFTUEEvent
{
    /// <summary>The section's name.</summary>
    public string FTUESectionId;

    /// <summary>The section's number.</summary>
    public int FTUESectionIndex;

    /// <summary>Unscaled seconds.</summary>
    public float FTUETimeTaken;
}
