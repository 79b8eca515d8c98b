using System.Runtime.Intrinsics;

namespace Veyra.Match3;

sealed partial class ColourLines
{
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
        return (exchanges[i] | (exchanges[i - 1] & (DownByThis | DownByOther)) | (exchanges[i - column] & (RightByThis | RightByOther))) != 0;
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
