using System.Runtime.Intrinsics;

namespace Veyra.Match3;

/// <summary>
/// The colours that could match, as flat bytes with an empty border, so that lines are looked for in many squares at once. Most
/// ticks and most swaps make none; only when there is one do tiles have to be compared one by one.
/// </summary>
sealed class ColourLines
{
    const int Border = 2;
    const byte RunRight = 1, RunDown = 2, Box = 4;

    /// <summary>Columns one after the other; 0 is a square without a tile that could match.</summary>
    readonly byte[] colours;

    /// <summary>What begins at each square.</summary>
    readonly byte[] lines;

    /// <summary>All that <see cref="lines"/> holds, together.</summary>
    byte kinds;

    readonly int column;

    /// <summary>Just behind the last square.</summary>
    readonly int end;

    public ColourLines(int width, int height)
    {
        // Neighbouring columns share the border between them.
        column = height + Border;
        end = At(width, 0);
        lines = new byte[end + Vector256<byte>.Count];
        exchanges = new byte[end + Vector256<byte>.Count];
        // Room for the widest look ahead from the last square.
        colours = new byte[end + 3 * column + Vector256<byte>.Count];
    }

    /// <summary>Takes in the tiles of a part of the board, both corners inside. The rest counts as empty.</summary>
    public void Read(Grid<Tile?> tiles, Int2 min, Int2 max)
    {
        colours.AsSpan().Clear();
        int height = tiles.Height;
        for (int x = min.X; x <= max.X; x++)
        {
            var from = tiles.Items.AsSpan(x * height, height);
            var to = colours.AsSpan(At(x, 0), height);
            for (int y = min.Y; y <= max.Y; y++)
                if (from[y] is { CanMatch: true, State: TileState.AtRest, AnimationType: AnimationType.None } tile) to[y] = ColourOf(tile);
        }
    }

    /// <summary>Finds all runs of three and squares of 2 by 2. False when there are none.</summary>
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

    /// <summary>Whether the last search found any run that goes right; the like for the other two.</summary>
    public bool AnyRunRight => (kinds & RunRight) != 0;

    public bool AnyRunDown => (kinds & RunDown) != 0;

    public bool AnyBox => (kinds & Box) != 0;

    /// <summary>Whether a square is the first of a run that goes right.</summary>
    public bool IsRunRight(int x, int y) => (lines[At(x, y)] & RunRight) != 0;

    /// <summary>Whether a square is the first of a run that goes down.</summary>
    public bool IsRunDown(int x, int y) => (lines[At(x, y)] & RunDown) != 0;

    /// <summary>Whether it is the upper left of a square of 2 by 2.</summary>
    public bool IsBox(int x, int y) => (lines[At(x, y)] & Box) != 0;

    int At(int x, int y) => (x + Border) * column + y + Border;

    static byte ColourOf(Tile tile) => tile switch
    {
        StandardColour_Tile gem => (byte)(gem.Colour + 1),
        IMatchableTile matchable => (byte)(matchable.Colour + 1),
        _ => 0,
    };

    Vector256<byte> LinesFrom(int i)
    {
        var colour = Load(i);
        var down = Vector256.Equals(colour, Load(i + 1));
        var right = Vector256.Equals(colour, Load(i + column));
        var found = (down & Vector256.Equals(colour, Load(i + 2)) & Vector256.Create(RunDown))
            | (right & Vector256.Equals(colour, Load(i + 2 * column)) & Vector256.Create(RunRight))
            | (down & right & Vector256.Equals(colour, Load(i + column + 1)) & Vector256.Create(Box));
        return Vector256.AndNot(found, Vector256.Equals(colour, Vector256<byte>.Zero));
    }

    Vector256<byte> Load(int i) => Vector256.Create(colours, i);

    const byte DownByThis = 1, DownByOther = 2, RightByThis = 4, RightByOther = 8;

    /// <summary>For each square, which tiles get into a line when it changes places with the one below and the one to the right.</summary>
    readonly byte[] exchanges;

    /// <summary>Tries every exchange of neighbours. Only right while there are no lines yet.</summary>
    public void FindExchanges()
    {
        for (int i = At(0, 0); i < end; i += Vector256<byte>.Count)
        {
            var found = (LinesAfter(i, i + 1, 1, column) & Vector256.Create(DownByThis))
                | (LinesAfter(i + 1, i, -1, column) & Vector256.Create(DownByOther))
                | (LinesAfter(i, i + column, column, 1) & Vector256.Create(RightByThis))
                | (LinesAfter(i + column, i, -column, 1) & Vector256.Create(RightByOther));
            found.CopyTo(exchanges, i);
        }
    }

    /// <summary>Whether any exchange with a neighbour brings a tile into a line.</summary>
    public bool AnyExchange(Int2 position)
    {
        int i = At(position.X, position.Y);
        return (exchanges[i]
            | (exchanges[i - 1] & (DownByThis | DownByOther))
            | (exchanges[i - column] & (RightByThis | RightByOther))) != 0;
    }

    /// <summary>Which of two neighbours gets into a line when they change places.</summary>
    public void GetExchange(Int2 from, Direction direction, out bool byThis, out bool byOther)
    {
        int i = At(from.X, from.Y);
        (int found, int thisOne, int otherOne) = direction switch
        {
            Direction.Up => (exchanges[i - 1], DownByOther, DownByThis),
            Direction.Down => (exchanges[i], DownByThis, DownByOther),
            Direction.Left => (exchanges[i - column], RightByOther, RightByThis),
            _ => (exchanges[i], RightByThis, RightByOther),
        };
        byThis = (found & thisOne) != 0;
        byOther = (found & otherOne) != 0;
    }

    // Marks the tiles that get into a line by one step. The square they leave holds the other tile then, so it never helps.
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
