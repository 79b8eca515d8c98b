namespace Veyra.Match3;

/// <summary>Why a swap can't be made, in the order in which it is tested.</summary>
enum SwapFault
{
    None,
    NotAdjacent,
    FixedA,
    HeldA,
    AnimatingA,
    UnmatchableA,
    FixedB,
    HeldB,
    AnimatingB,
    UnmatchableB,
    RefusedByB,
    RefusedByA,
    Wall,
    OutsideA,
    OutsideB,
}
