using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Veyra.Match3;

/// <summary>
/// The tiles of a board, along with flat byte arrays of what the rules look for in every tick. Tiles report their changes, so a
/// tick needn't visit a hundred of them to find that nothing has changed.
/// </summary>
public sealed class TileGrid : Grid<Tile?>
{
    /// <summary>In sweep order, like the tiles. The padding after the last square has no marks.</summary>
    readonly byte[] marks;

    /// <summary>The same in the order in which tiles fall: row by row from the lowest up, with an empty border.</summary>
    readonly byte[] marksFromBelow;

    /// <summary>The colours that could match now, as <see cref="ColourLines"/> reads them; 0 on all other squares.</summary>
    internal readonly byte[] Colours;

    readonly TileGridLayout layout;

    /// <summary>Takes over a plain grid, and the tiles already in it.</summary>
    public TileGrid(Grid<Tile?> tiles) : base(tiles)
    {
        layout = new(Width, Height);
        marks = new byte[Items.Length + Vector256<byte>.Count];
        marksFromBelow = new byte[layout.LengthFromBelow + Vector256<byte>.Count];
        Colours = new byte[layout.LengthOfColours];
        for (int i = 0; i < Items.Length; i++) OnSet(i, Items[i]);
    }

    TileGrid(TileGrid source) : base(source.Width, source.Height)
    {
        layout = source.layout;
        marks = [.. source.marks];
        marksFromBelow = [.. source.marksFromBelow];
        Colours = [.. source.Colours];
        MayBeMisplaced = source.MayBeMisplaced;
    }

    /// <summary>Whether some tile may not be where it says. The board corrects that.</summary>
    internal bool MayBeMisplaced { get; set; }

    /// <summary>A grid with a bare copy of every tile.</summary>
    internal TileGrid CopyTiles()
    {
        var copy = new TileGrid(this);
        for (int i = 0; i < Items.Length; i++)
        {
            if (Items[i] is not { } tile) continue;
            var copied = tile.Copy();
            (copied.Grid, copied.Square) = (copy, i);
            copy.Store(i, copied);
        }
        return copy;
    }

    /// <summary>The position of an index of <see cref="Grid{T}.Items"/>.</summary>
    internal Int2 PlaceOf(int square) => layout.Places[square];

    /// <summary>Whether a square has any of these marks. The index after the last square has none.</summary>
    internal bool Has(int square, SquareMarks wanted) => (marks[square] & (byte)wanted) != 0;

    internal bool Any(SquareMarks wanted) => Next(wanted, 0) >= 0;

    /// <summary>The first square at or after a given one, in sweep order, that has any of these marks; -1 if there is none.</summary>
    internal int Next(SquareMarks wanted, int from)
    {
        for (int i = from; i < Items.Length; i += Vector256<byte>.Count)
            if (FirstOf(Vector256.Create(marks, i) & Vector256.Create((byte)wanted)) is >= 0 and var found) return i + found;
        return -1;
    }

    /// <summary>The next tile with any of these marks, from the bottom row up. Moves the place past it.</summary>
    internal Tile? NextFromBelow(SquareMarks wanted, ref int place)
    {
        for (; place < layout.LengthFromBelow; place += Vector256<byte>.Count)
            if (FirstOf(Vector256.Create(marksFromBelow, place) & Vector256.Create((byte)wanted)) is >= 0 and var found)
                return TileFromBelow(found, ref place);
        return null;
    }

    /// <summary>The same for resting tiles with an open square below, straight or diagonally.</summary>
    internal Tile? NextAboveOpen(ref int place)
    {
        place = Math.Max(place, layout.Row + 1);
        for (; place < layout.LengthFromBelow; place += Vector256<byte>.Count)
        {
            int below = place - layout.Row;
            var threeBelow = Vector256.Create(marksFromBelow, below - 1) | Vector256.Create(marksFromBelow, below)
                | Vector256.Create(marksFromBelow, below + 1);
            var isShut = Vector256.Equals(threeBelow & Vector256.Create((byte)SquareMarks.Open), Vector256<byte>.Zero);
            var resting = Vector256.Create(marksFromBelow, place) & Vector256.Create((byte)SquareMarks.Resting);
            if (FirstOf(Vector256.AndNot(resting, isShut)) is >= 0 and var found) return TileFromBelow(found, ref place);
        }
        return null;
    }

    Tile? TileFromBelow(int found, ref int place)
    {
        place += found + 1;
        return Items[layout.SquaresFromBelow[place - 1]];
    }

    // The first byte that isn't 0.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static int FirstOf(Vector256<byte> bytes)
    {
        uint found = ~Vector256.Equals(bytes, Vector256<byte>.Zero).ExtractMostSignificantBits();
        return found == 0 ? -1 : BitOperations.TrailingZeroCount(found);
    }

    /// <summary>Updates the marks of a tile that has changed, if it is still here.</summary>
    internal void Refresh(Tile tile)
    {
        if (tile.Size == Int2.One)
        {
            if (Items[tile.Square] == tile) Mark(tile.Square, tile);
            return;
        }
        for (int i = 0; i < Items.Length; i++)
            if (Items[i] == tile) Mark(i, tile);
    }

    /// <summary>Called when a tile's position is set. It should be off the grid then, and be put back afterwards.</summary>
    internal void NoteMove(Tile tile) => MayBeMisplaced |= Items[tile.Square] == tile;

    protected override void OnSet(int square, Tile? tile)
    {
        if (tile is not null)
        {
            (tile.Grid, tile.Square) = (this, square);
            MayBeMisplaced |= tile.Position != layout.Places[square];
        }
        Mark(square, tile);
    }

    void Mark(int square, Tile? tile)
    {
        byte mark = (byte)(tile?.Marks ?? SquareMarks.Empty);
        marks[square] = mark;
        marksFromBelow[layout.PlacesFromBelow[square]] = mark;
        Colours[layout.PlacesOfColours[square]] = tile?.ColourToMatch ?? 0;
    }
}

/// <summary>What the rules look for on the squares of a board.</summary>
[Flags]
enum SquareMarks : byte
{
    /// <summary>No tile stands there.</summary>
    Empty = 1,
    Falling = 2,
    Resting = 4,
    /// <summary>Matched or destroyed.</summary>
    Leaving = 8,
    /// <summary>Keeps the board from resting.</summary>
    Busy = 16,
    /// <summary>Has to be called in every tick.</summary>
    Ticks = 32,
    /// <summary>Another tile may move in.</summary>
    Open = Empty | Falling,
}

/// <summary>Maps each square to its bytes. Shared by all copies of a board.</summary>
sealed class TileGridLayout
{
    public readonly int Row, LengthFromBelow, LengthOfColours;
    public readonly Int2[] Places;
    public readonly int[] PlacesFromBelow, PlacesOfColours, SquaresFromBelow;

    public TileGridLayout(int width, int height)
    {
        Row = width + 1;
        LengthFromBelow = (height + 1) * Row + 1;
        LengthOfColours = ColourLines.LengthOfColours(width, height);
        Places = [.. Enumerable.Range(0, width * height).Select(square => new Int2(square / height, square % height))];
        PlacesFromBelow = Array.ConvertAll(Places, place => (height - place.Y) * Row + place.X + 1);
        PlacesOfColours = Array.ConvertAll(Places, place => ColourLines.PlaceOf(place.X, place.Y, height));
        SquaresFromBelow = new int[LengthFromBelow];
        for (int square = 0; square < Places.Length; square++) SquaresFromBelow[PlacesFromBelow[square]] = square;
    }
}
