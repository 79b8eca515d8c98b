using System.Numerics;
using System.Runtime.Intrinsics;

namespace Bench;

/// <summary>
/// A board with timing: a swap takes 8 ticks, clearing a tile 8, falling by one row 3. Each square has a colour and a countdown, and only
/// active columns are processed.
/// </summary>
sealed unsafe class LeanTickBoard
{
    const byte SwapTicks = 8, ClearTicks = 8, RowTicks = 3;

    readonly byte[] countdowns = new byte[256], clearing = new byte[256], resting = new byte[288];
    LeanBoard board;
    LeanMoves moves;

    /// <summary>Active columns, as bits.</summary>
    uint busy;

    public LeanTickBoard(ulong seed)
    {
        board.Seed(seed);
        board.Deal();
    }

    /// <summary>Plays random legal moves, and lets the board settle after each. A board without moves is dealt again.</summary>
    public void Play(int count)
    {
        for (int i = 0; i < count; i++)
        {
            int legal = board.FindMoves(ref moves);
            if (legal == 0)
            {
                board.Deal();
                continue;
            }
            var (from, to) = moves.Pick(board.Next(legal));
            board.Swap(from, to);
            countdowns[from] = countdowns[to] = SwapTicks;
            busy = 1u << (from / LeanBoard.Column - 2) | 1u << (to / LeanBoard.Column - 2);
            fixed (byte* squares = board.Squares, waits = countdowns, clears = clearing, rests = resting)
                while (busy != 0) Tick(squares, waits, clears, rests);
        }
    }

    void Tick(byte* squares, byte* waits, byte* clears, byte* rests)
    {
        bool landed = false;
        for (uint left = busy; left != 0; left &= left - 1)
        {
            int x = BitOperations.TrailingZeroCount(left), at = LeanBoard.At(x, 0) - 2;
            var before = Vector128.Load(waits + at);
            var now = Vector128.SubtractSaturate(before, Vector128<byte>.One);
            now.Store(waits + at);
            var done = Vector128.Equals(before, Vector128<byte>.One);
            var gone = done & Vector128.Load(clears + at);
            landed |= (done & ~gone) != Vector128<byte>.Zero;
            if (gone != Vector128<byte>.Zero)
            {
                (Vector128.Load(squares + at) & ~gone).Store(squares + at);
                (Vector128.Load(clears + at) & ~gone).Store(clears + at);
            }
            uint holes = Vector128.Equals(Vector128.Load(squares + at), Vector128<byte>.Zero).ExtractMostSignificantBits() >> 2 & 0x1FF;
            if (holes != 0) Fall(squares, waits, at + 2, 31 - BitOperations.LeadingZeroCount(holes));
            else if (now == Vector128<byte>.Zero) busy &= ~(1u << x);
        }
        if (landed) ClearLines(squares, waits, clears, rests);
    }

    // From the lowest hole up.
    void Fall(byte* squares, byte* waits, int top, int lowest)
    {
        for (int y = lowest; y >= 0; y--)
        {
            int at = top + y;
            if (squares[at] != 0) continue;
            if (y == 0) squares[at] = (byte)(1 + board.Next(LeanBoard.Colours));
            else if (squares[at - 1] != 0 && waits[at - 1] == 0) (squares[at], squares[at - 1]) = (squares[at - 1], 0);
            else continue;
            waits[at] = RowTicks;
        }
    }

    // Finds lines among resting tiles and starts to clear them.
    void ClearLines(byte* squares, byte* waits, byte* clears, byte* rests)
    {
        const int Column = LeanBoard.Column;
        for (int at = 2 * Column; at < (LeanBoard.Size + 2) * Column; at += 32)
            (Vector256.Load(squares + at) & Vector256.Equals(Vector256.Load(waits + at), Vector256<byte>.Zero)).Store(rests + at);
        for (int x = 0; x < LeanBoard.Size; x += 2)
        {
            int at = (x + 2) * Column;
            byte* p = rests + at;
            var colour = Vector256.Load(p);
            var up = Vector256.Equals(colour, Vector256.Load(p - 1));
            var down = Vector256.Equals(colour, Vector256.Load(p + 1));
            var left = Vector256.Equals(colour, Vector256.Load(p - Column));
            var right = Vector256.Equals(colour, Vector256.Load(p + Column));
            var lines = (up & (down | Vector256.Equals(colour, Vector256.Load(p - 2))))
                | (down & Vector256.Equals(colour, Vector256.Load(p + 2)))
                | (left & (right | Vector256.Equals(colour, Vector256.Load(p - 2 * Column))))
                | (right & Vector256.Equals(colour, Vector256.Load(p + 2 * Column)));
            lines &= ~Vector256.Equals(colour, Vector256<byte>.Zero);
            if (lines == Vector256<byte>.Zero) continue;
            (Vector256.Load(clears + at) | lines).Store(clears + at);
            (Vector256.Load(waits + at) | (lines & Vector256.Create(ClearTicks))).Store(waits + at);
            if (lines.GetLower() != Vector128<byte>.Zero) busy |= 1u << x;
            if (lines.GetUpper() != Vector128<byte>.Zero) busy |= 2u << x;
        }
    }
}
