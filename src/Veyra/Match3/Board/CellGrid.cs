using System.Runtime.CompilerServices;

namespace Veyra.Match3;

/// <summary>
/// The cells of a board, several layers per square, in one flat array: column by column from the left, each from the top row down,
/// each square from the lowest layer up.
/// </summary>
public sealed class CellGrid(int width, int height, int layers)
{
    public int Width { get; } = width;
    public int Height { get; } = height;
    public int Layers { get; } = layers;

    /// <summary>All cells in sweep order, for code that runs every tick. Layer 0 of square i is at i * Layers.</summary>
    public Cell?[] Items { get; } = new Cell?[width * height * layers];

    /// <summary>Whether each square has, or has had, a cell. Others never hold a tile.</summary>
    internal bool[] HasHeldCell { get; private init; } = new bool[width * height];

    PieceHooks? hooks;

    /// <summary>The hooks that at least one of the cells overrides.</summary>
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

    /// <summary>An empty grid for copies of these cells.</summary>
    internal CellGrid Empty() => new(Width, Height, Layers) { HasHeldCell = [.. HasHeldCell] };

    // Without these checks, a wrong row or layer would silently access another square.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    int Index(int x, int y, int layer) =>
        (uint)y < (uint)Height && (uint)layer < (uint)Layers ? (x * Height + y) * Layers + layer : throw OutOfGrid(x, y, layer);

    IndexOutOfRangeException OutOfGrid(int x, int y, int layer) =>
        new($"({x}, {y}, {layer}) lies outside a grid of {Width} x {Height} with {Layers} layers");
}

/// <summary>What gravity needs to know about a square. All false where tiles neither stay nor fall.</summary>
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
