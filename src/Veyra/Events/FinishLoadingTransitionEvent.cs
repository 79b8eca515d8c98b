using Veyra.Core;

namespace Veyra.Events;

/// <summary>A loading transition has finished, and the screen may show the new mode.</summary>
public struct FinishLoadingTransitionEvent
{
    public LoadingTransitionId TransitionId;

    /// <summary>Bytes of heap memory that the game holds.</summary>
    public long MemoryUsage;

    /// <summary>Seconds from start to finish.</summary>
    public float LoadTime;
}
