namespace Veyra.Events;

/// <summary>A node of a story scene is complete.</summary>
public struct CompletedNarrativeNodeEvent
{
    /// <summary>The task that owns the scene.</summary>
    public string NarrativeId;

    public string NodeId;

    /// <summary>Counted from 0 within the task.</summary>
    public int NodeIndex;
}
