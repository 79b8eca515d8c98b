using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Veyra.Match3;

/// <summary>
/// One value for each square of a board, in one flat array: column by column from the left, each from the top row down. Every sweep
/// over a board uses this order.
/// </summary>
public class Grid<T>(int width, int height)
{
    /// <summary>Replaces another grid, and takes over its values.</summary>
    protected Grid(Grid<T> other) : this(other.Width, other.Height) => Items = other.Items;

    public int Width { get; } = width;
    public int Height { get; } = height;

    /// <summary>All values in sweep order, for code that runs every tick.</summary>
    public T[] Items { get; private init; } = new T[width * height];

    public T this[int x, int y]
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)] get => Items[Index(x, y)];
        [MethodImpl(MethodImplOptions.AggressiveInlining)] set => Set(Index(x, y), value);
    }

    public T this[Int2 place]
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)] get => Items[Index(place.X, place.Y)];
        set => Set(Index(place.X, place.Y), value);
    }

    public bool Contains(int x, int y) => (uint)x < (uint)Width && (uint)y < (uint)Height;

    public bool Contains(Int2 place) => Contains(place.X, place.Y);

    /// <summary>Puts a value at an index of <see cref="Items"/>.</summary>
    internal void Set(int index, T value)
    {
        Store(index, value);
        OnSet(index, value);
    }

    /// <summary>Stores a value without calling <see cref="OnSet"/>.</summary>
    private protected void Store(int index, T value)
    {
        // Avoids the runtime's type check on writing to an array of references, which takes longer than the rest.
        if ((uint)index >= (uint)Items.Length) throw OutOfGrid(index / Height, index % Height);
        Unsafe.Add(ref MemoryMarshal.GetArrayDataReference(Items), index) = value;
    }

    /// <summary>Called for every value that is put on a square.</summary>
    protected virtual void OnSet(int index, T value) { }

    /// <summary>A copy with an array of its own.</summary>
    public Grid<T> Copy() => new(Width, Height) { Items = [.. Items] };

    // Without the check of the row, a wrong one would silently access another column.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    int Index(int x, int y) => (uint)y < (uint)Height ? x * Height + y : throw OutOfGrid(x, y);

    IndexOutOfRangeException OutOfGrid(int x, int y) => new($"({x}, {y}) lies outside a grid of {Width} x {Height}");
}

/// <summary>A set of squares: relative points, moved together by an offset.</summary>
public struct BoardRegion(Int2[]? points, Int2 offset)
{
    public Int2[]? Points = points;
    public Int2 Offset = offset;

    public readonly bool ContainsPoint(Int2 boardPoint)
    {
        if (Points is null) return false;
        var relative = boardPoint - Offset;
        foreach (var point in Points)
            if (point == relative) return true;
        return false;
    }

    public override readonly string ToString() =>
        Points is { Length: > 0 } ? string.Join(", ", Points.Select(point => $"({point.X}, {point.Y})")) : "()";
}
