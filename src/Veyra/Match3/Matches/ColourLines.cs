using System.Runtime.Intrinsics;

namespace Veyra.Match3;

/// <summary>
/// The colours that could match, as flat bytes with an empty border, so that lines are looked for in many squares at once. Most
/// ticks and most swaps make none; only when there is one do tiles have to be compared one by one.
/// </summary>
sealed partial class ColourLines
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
}
