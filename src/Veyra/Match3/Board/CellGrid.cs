using System.Runtime.CompilerServices;

namespace Veyra.Match3;

/// <summary>
/// The cells of a board: several layers on each square, in one flat array. Columns from the left, in each the rows from the
/// top, on each square the layers upwards.
/// </summary>
public sealed class CellGrid(int width, int height, int layers)
{
    public int Width { get; } = width;
    public int Height { get; } = height;
    public int Layers { get; } = layers;

    /// <summary>All cells in sweep order, to be read by code that runs every tick. Layer 0 of square i is at i * Layers.</summary>
    public Cell?[] Items { get; } = new Cell?[width * height * layers];

    /// <summary>For each square whether a cell lies there or has lain there. On others there is never a tile.</summary>
    internal bool[] HasHeldCell { get; private init; } = new bool[width * height];

    PieceHooks? hooks;

    /// <summary>The hooks that at least one of the cells has made its own.</summary>
    internal PieceHooks Hooks
    {
        get
        {
            if (hooks is { } found) return found;
            found = PieceHooks.None;
            foreach (var cell in Items)
                if (cell is not null) found |= cell.Hooks;
            hooks = found;
            return found;
        }
    }

    public Cell? this[int x, int y, int layer]
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)] get => Items[Index(x, y, layer)];
        set
        {
            Items[Index(x, y, layer)] = value;
            HasHeldCell[x * Height + y] |= value is not null;
            hooks = null;
        }
    }

    public Cell? this[Int3 place]
    {
        get => this[place.X, place.Y, place.Z];
        set => this[place.X, place.Y, place.Z] = value;
    }

    /// <summary>The cells of one square, lowest layer first.</summary>
    public ReadOnlySpan<Cell?> At(int x, int y) => Items.AsSpan(Index(x, y, 0), Layers);

    public ReadOnlySpan<Cell?> At(Int2 place) => At(place.X, place.Y);

    public bool Contains(int x, int y) => (uint)x < (uint)Width && (uint)y < (uint)Height;

    /// <summary>A grid for copies of these cells, still without any.</summary>
    internal CellGrid Empty() => new(Width, Height, Layers) { HasHeldCell = [.. HasHeldCell] };

    // Without these tests a wrong row or layer would silently reach into the next square.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    int Index(int x, int y, int layer) =>
        (uint)y < (uint)Height && (uint)layer < (uint)Layers ? (x * Height + y) * Layers + layer : throw OutOfGrid(x, y, layer);

    IndexOutOfRangeException OutOfGrid(int x, int y, int layer) =>
        new($"({x}, {y}, {layer}) lies outside a grid of {Width} x {Height} with {Layers} layers");
}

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
