using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Veyra.Match3;

/// <summary>
/// The colours of matchable tiles as a flat byte array with an empty border, so that many squares are searched for lines at once.
/// Most ticks and swaps create none; only if one is found are tiles compared one by one.
/// </summary>
sealed class ColourLines
{
    const int Border = 2;

    /// <summary>Column by column; 0 for a square without a matchable tile.</summary>
    byte[] colours;

    /// <summary>Used to search only part of the board.</summary>
    readonly byte[] coloursOfPart;

    /// <summary>The lines that start at each square.</summary>
    readonly byte[] lines;

    /// <summary>All values in <see cref="lines"/> combined.</summary>
    byte kinds;

    readonly int height, column;

    /// <summary>Just past the last square.</summary>
    readonly int end;

    public ColourLines(int width, int height)
    {
        this.height = height;
        column = height + Border;
        end = At(width, 0);
        lines = new byte[end + Vector256<byte>.Count];
        exchanges = new byte[end + Vector256<byte>.Count];
        colours = coloursOfPart = new byte[LengthOfColours(width, height)];
    }

    /// <summary>The index of a square's colour. Neighbouring columns share the border between them.</summary>
    public static int PlaceOf(int x, int y, int height) => (x + Border) * (height + Border) + y + Border;

    /// <summary>Includes room for reading ahead from the last square.</summary>
    public static int LengthOfColours(int width, int height) => PlaceOf(width + 3, 0, height) + Vector256<byte>.Count;

    /// <summary>Reads the tiles in part of the board, both corners included. The rest counts as empty.</summary>
    public void Read(TileGrid tiles, Int2 min, Int2 max)
    {
        colours = tiles.Colours;
        if (min == Int2.Zero && max.X == tiles.Width - 1 && max.Y == tiles.Height - 1) return;
        colours = coloursOfPart;
        colours.AsSpan().Clear();
        for (int x = min.X; x <= max.X && min.Y <= max.Y; x++)
            tiles.Colours.AsSpan(At(x, min.Y), max.Y - min.Y + 1).CopyTo(colours.AsSpan(At(x, min.Y)));
    }

    /// <summary>Finds all runs of three and 2 by 2 boxes. False if there are none.</summary>
    public bool FindLines()
    {
        var all = Vector128<byte>.Zero;
        for (int i = At(0, 0); i < end; i += Vector256<byte>.Count)
        {
            var found = LinesFrom(i);
            found.CopyTo(lines, i);
            all |= found.GetLower() | found.GetUpper();
        }
        if (all == Vector128<byte>.Zero)
        {
            kinds = 0;
            return false;
        }
        ulong half = all.AsUInt64()[0] | all.AsUInt64()[1];
        half |= half >> 32;
        half |= half >> 16;
        kinds = (byte)(half | half >> 8);
        return true;
    }

    /// <summary>Whether the last search found any of these lines.</summary>
    public bool Any(LineStarts wanted) => (kinds & (byte)wanted) != 0;

    /// <summary>
    /// Finds the next square where such a line starts, column by column from the left, top to bottom. Moves
    /// <paramref name="place"/> past it.
    /// </summary>
    public bool Next(LineStarts wanted, ref int place, out Int2 square)
    {
        for (place = Math.Max(place, At(0, 0)); place < end; place++)
        {
            if ((lines[place] & (byte)wanted) == 0) continue;
            square = new(place / column - Border, place % column - Border);
            place++;
            return true;
        }
        square = default;
        return false;
    }

    /// <summary>Removes the lines that start at a square.</summary>
    public void Forget(Int2 square) => lines[At(square.X, square.Y)] = 0;

    int At(int x, int y) => PlaceOf(x, y, height);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    Vector256<byte> LinesFrom(int i)
    {
        var colour = Load(i);
        var down = Vector256.Equals(colour, Load(i + 1));
        var right = Vector256.Equals(colour, Load(i + column));
        var found = (down & Vector256.Equals(colour, Load(i + 2)) & Vector256.Create((byte)LineStarts.RunDown))
            | (right & Vector256.Equals(colour, Load(i + 2 * column)) & Vector256.Create((byte)LineStarts.RunRight))
            | (down & right & Vector256.Equals(colour, Load(i + column + 1)) & Vector256.Create((byte)LineStarts.Box));
        return Vector256.AndNot(found, Vector256.Equals(colour, Vector256<byte>.Zero));
    }

    Vector256<byte> Load(int i) => Vector256.Create(colours, i);

    /// <summary>
    /// Two bits for each direction, Up being the lowest: whether swapping a tile with that neighbour puts the tile in a line, and
    /// whether it puts the neighbour in one.
    /// </summary>
    readonly byte[] exchanges;

    public const int ByThis = 1, ByOther = 2, FirstExchange = ByThis | ByOther, AllExchanges = 0xFF;

    const byte DownBits = FirstExchange << 2, RightBits = FirstExchange << 6, AllByThis = 0x55, AllByOther = 0xAA;

    /// <summary>Tries every swap of neighbours. Only valid while there are no lines.</summary>
    public void FindExchanges()
    {
        for (int i = At(0, 0); i < end; i += Vector256<byte>.Count)
        {
            var byThis = (LinesAfter(i, i + 1, 1, column) & Vector256.Create(DownBits))
                | (LinesAfter(i, i + column, column, 1) & Vector256.Create(RightBits));
            var byOther = (LinesAfter(i + 1, i, -1, column) & Vector256.Create(DownBits))
                | (LinesAfter(i + column, i, -column, 1) & Vector256.Create(RightBits));
            var found = (byThis & Vector256.Create(AllByThis)) | (byOther & Vector256.Create(AllByOther));
            found.CopyTo(exchanges, i);
            // Seen from the other side, up is down, left is right, and both tiles change their roles.
            var turned = (Vector256.Create(exchanges, i - 1) & Vector256.Create(DownBits))
                | (Vector256.Create(exchanges, i - column) & Vector256.Create(RightBits));
            found |= ((turned & Vector256.Create(AllByOther)).AsUInt16() >> 3).AsByte();
            found |= ((turned & Vector256.Create(AllByThis)).AsUInt16() >> 1).AsByte();
            found.CopyTo(exchanges, i);
        }
    }

    /// <summary>The last search's result for a square.</summary>
    public int GetExchanges(Int2 square) => exchanges[At(square.X, square.Y)];

    /// <summary>The colour of a matchable tile.</summary>
    public TileColour ColourAt(Int2 square) => (TileColour)(colours[At(square.X, square.Y)] - 1);

    /// <summary>The colour of the first match after swapping two squares; null if there is none.</summary>
    public TileColour? ColourAfterExchange(Int2 one, Int2 other)
    {
        int i = At(one.X, one.Y), j = At(other.X, other.Y);
        (colours[i], colours[j]) = (colours[j], colours[i]);
        TileColour? colour = null;
        if (FindLines())
        {
            int place = 0;
            Next(Any(LineStarts.Box) ? LineStarts.Box : Any(LineStarts.RunRight) ? LineStarts.RunRight : LineStarts.RunDown,
                ref place, out var first);
            colour = ColourAt(first);
        }
        (colours[i], colours[j]) = (colours[j], colours[i]);
        return colour;
    }

    // Marks the tiles that one step puts in a line. The square they leave then holds the other tile, so it never counts.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    Vector256<byte> LinesAfter(int from, int to, int ahead, int across)
    {
        var colour = Load(from);
        var next = Vector256.Equals(colour, Load(to + ahead));
        var left = Vector256.Equals(colour, Load(to - across));
        var right = Vector256.Equals(colour, Load(to + across));
        var lines = (next & Vector256.Equals(colour, Load(to + 2 * ahead)))
            | (left & (right | Vector256.Equals(colour, Load(to - 2 * across))))
            | (right & Vector256.Equals(colour, Load(to + 2 * across)))
            | (next & left & Vector256.Equals(colour, Load(to + ahead - across)))
            | (next & right & Vector256.Equals(colour, Load(to + ahead + across)));
        return Vector256.AndNot(lines, Vector256.Equals(colour, Vector256<byte>.Zero));
    }
}

/// <summary>The lines that can start at a square.</summary>
[Flags]
enum LineStarts : byte
{
    /// <summary>Three or more to the right.</summary>
    RunRight = 1,

    /// <summary>Three or more downwards.</summary>
    RunDown = 2,

    /// <summary>A 2 by 2 box with this square at the top left.</summary>
    Box = 4,
}
