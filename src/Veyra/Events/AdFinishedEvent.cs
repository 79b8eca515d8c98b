using Veyra.Core;

namespace Veyra.Events;

/// <summary>An advertisement has ended, or could not be shown.</summary>
public struct AdFinishedEvent
{
    public AdType AdType;

    /// <summary>Whether a rewarded ad has earned its reward; always true for the other kind.</summary>
    public bool Successful;

    public AdPlacement AdPlacement;
}
