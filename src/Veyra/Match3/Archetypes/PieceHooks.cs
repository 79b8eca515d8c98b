namespace Veyra.Match3;

/// <summary>The hooks that the board offers every piece again and again.</summary>
[Flags]
enum PieceHooks : byte
{
    None = 0,
    Tick = 1,
    Turn = 2,
    Rest = 4,
    RestAfterMove = 8,
    RestAfterMoveLate = 16,
    All = 31,
}
