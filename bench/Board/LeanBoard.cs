using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Bench;

/// <summary>
/// A plain board as a flat array of bytes, column by column, with an empty border that saves edge checks. 0 is an empty square, 1 to 5 are
/// colours.
/// </summary>
unsafe struct LeanBoard
{
    public const int Column = 16, Size = 9, Colours = 5;

    fixed byte squares[256];
    ulong random;

    [UnscopedRef] public Span<byte> Squares => MemoryMarshal.CreateSpan(ref squares[0], 256);

    public static int At(int x, int y) => (x + 2) * Column + y + 2;

    public void Seed(ulong seed) => random = seed;

    public int Next(int below)
    {
        random = random * 6364136223846793005UL + 1442695040888963407UL;
        return (int)((random >> 32) * (ulong)below >> 32);
    }

    public void Swap(int a, int b) => (squares[a], squares[b]) = (squares[b], squares[a]);

    /// <summary>Refills the board without lines.</summary>
    public void Deal()
    {
        for (int x = 0; x < Size; x++)
        {
            for (int y = 0; y < Size; y++)
            {
                int at = At(x, y);
                byte colour;
                do colour = (byte)(1 + Next(Colours));
                while ((colour == squares[at - 1] && colour == squares[at - 2])
                    || (colour == squares[at - Column] && colour == squares[at - 2 * Column]));
                squares[at] = colour;
            }
        }
    }

    /// <summary>Finds all swaps that make a line, two columns at once.</summary>
    public int FindMoves(ref LeanMoves moves)
    {
        int count = 0;
        fixed (byte* start = squares)
        fixed (ushort* across = moves.Across, down = moves.Down)
        {
            for (int x = 0; x < Size; x += 2)
            {
                byte* at = start + (x + 2) * Column;
                bool isLast = x == Size - 1;
                var exchanged = LinesDown(at) | LinesDownOfOther(at);
                uint bits = exchanged.ExtractMostSignificantBits() >> 2 & (isLast ? 0xFFu : 0x00FF00FFu);
                *(uint*)(down + x) = bits;
                count += BitOperations.PopCount(bits);
                if (isLast) break;
                exchanged = LinesAcross(at) | LinesAcrossOfOther(at);
                bits = exchanged.ExtractMostSignificantBits() >> 2 & 0x01FF01FFu;
                *(uint*)(across + x) = bits;
                count += BitOperations.PopCount(bits);
            }
        }
        return count;
    }

    // Lines if the tile below moves up.
    static Vector256<byte> LinesDown(byte* at)
    {
        var colour = Vector256.Load(at + 1);
        var left = Equal(colour, at - Column);
        var right = Equal(colour, at + Column);
        return (left & (right | Equal(colour, at - 2 * Column))) | (right & Equal(colour, at + 2 * Column))
            | (Equal(colour, at - 1) & Equal(colour, at - 2));
    }

    // Lines if this tile moves down.
    static Vector256<byte> LinesDownOfOther(byte* at)
    {
        var colour = Vector256.Load(at);
        var left = Equal(colour, at + 1 - Column);
        var right = Equal(colour, at + 1 + Column);
        return (left & (right | Equal(colour, at + 1 - 2 * Column))) | (right & Equal(colour, at + 1 + 2 * Column))
            | (Equal(colour, at + 2) & Equal(colour, at + 3));
    }

    // Lines if the tile to the right moves here.
    static Vector256<byte> LinesAcross(byte* at)
    {
        var colour = Vector256.Load(at + Column);
        var up = Equal(colour, at - 1);
        var down = Equal(colour, at + 1);
        return (up & (down | Equal(colour, at - 2))) | (down & Equal(colour, at + 2))
            | (Equal(colour, at - Column) & Equal(colour, at - 2 * Column));
    }

    // Lines if this tile moves right.
    static Vector256<byte> LinesAcrossOfOther(byte* at)
    {
        var colour = Vector256.Load(at);
        var up = Equal(colour, at + Column - 1);
        var down = Equal(colour, at + Column + 1);
        return (up & (down | Equal(colour, at + Column - 2))) | (down & Equal(colour, at + Column + 2))
            | (Equal(colour, at + 2 * Column) & Equal(colour, at + 3 * Column));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static Vector256<byte> Equal(Vector256<byte> colour, byte* at) => Vector256.Equals(colour, Vector256.Load(at));
}
