using Veyra.Core;

namespace Veyra.Events;

/// <summary>A loading transition begins, before the screen is covered.</summary>
public struct StartLoadingTransitionEvent
{
    public LoadingTransitionId TransitionId;

    /// <summary>Bytes in use.</summary>
    public long MemoryUsage;
}
