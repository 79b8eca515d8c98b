using Veyra.Core;

namespace Veyra.Events;

/// <summary>A new player has reached a step of the first session.</summary>
public struct PrimaryFTUESectionEvent(PrimaryFTUESectionId sectionId)
{
    public PrimaryFTUESectionId SectionId = sectionId;
}
