using System.Numerics;
using Veyra.Match3;

namespace Veyra.Events;

/// <summary>The destruction of a tile is shown.</summary>
public struct TileDestroyedEvent
{
    /// <summary>Its colour, when it is a coloured gem.</summary>
    public TileColour? Colour;

    public Tile Tile;

    /// <summary>Where its view stands in the world, or zero when it has none.</summary>
    public Vector3 TilePosition;
}
