using Veyra.Core;

namespace Veyra.Events;

/// <summary>An advertisement has opened.</summary>
public struct AdOpenedEvent
{
    public AdType AdType;
    public AdPlacement AdPlacement;
}
