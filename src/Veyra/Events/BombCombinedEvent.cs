using Veyra.Match3;

namespace Veyra.Events;

/// <summary>Two bombs swapped into each other are combining.</summary>
public struct BombCombinedEvent
{
    /// <summary>The bomb that sets the combination off.</summary>
    public BombType BombA;

    /// <summary>The bomb it was swapped with.</summary>
    public BombType BombB;
}
