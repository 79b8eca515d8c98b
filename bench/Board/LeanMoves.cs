using System.Numerics;

namespace Bench;

/// <summary>Legal swaps as bits: 16 per column, one for each row.</summary>
unsafe struct LeanMoves
{
    /// <summary>Swaps with the square to the right.</summary>
    public fixed ushort Across[12];

    /// <summary>Swaps with the square below.</summary>
    public fixed ushort Down[12];

    public readonly (int From, int To) Pick(int index)
    {
        for (int x = 0; x < LeanBoard.Size - 1; x++)
        {
            int count = BitOperations.PopCount(Across[x]);
            if (index < count)
            {
                int square = LeanBoard.At(x, NthBit(Across[x], index));
                return (square, square + LeanBoard.Column);
            }
            index -= count;
        }
        for (int x = 0; ; x++)
        {
            int count = BitOperations.PopCount(Down[x]);
            if (index < count)
            {
                int square = LeanBoard.At(x, NthBit(Down[x], index));
                return (square, square + 1);
            }
            index -= count;
        }
    }

    static int NthBit(uint bits, int n)
    {
        while (n-- > 0) bits &= bits - 1;
        return BitOperations.TrailingZeroCount(bits);
    }
}
