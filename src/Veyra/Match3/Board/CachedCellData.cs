namespace Veyra.Match3;

/// <summary>What gravity needs to know of a square, all false where nothing stands or falls.</summary>
struct CachedCellData
{
    public bool AllowTiles;
    public bool AllowFall;

    /// <summary>Where a tile on this square falls next.</summary>
    public Int2 FallPosition;

    public Direction Gravity;

    /// <summary>Tiles fall through the square but don't stay there.</summary>
    public readonly bool IsPassThrough => AllowFall && !AllowTiles;
}
