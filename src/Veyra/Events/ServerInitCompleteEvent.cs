namespace Veyra.Events;

/// <summary>The back end is ready.</summary>
public struct ServerInitCompleteEvent
{
    /// <summary>Seconds since it began to start.</summary>
    public float InitTime;
}
