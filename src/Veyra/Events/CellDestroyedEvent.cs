using System.Numerics;
using Veyra.Match3;

namespace Veyra.Events;

/// <summary>A cell with a view of its own has been destroyed on screen.</summary>
public struct CellDestroyedEvent
{
    public Cell Cell;

    /// <summary>Where its view stands in the world.</summary>
    public Vector3 Position;
}
