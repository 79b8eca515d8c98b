namespace Veyra.Match3;

/// <summary>The squares around one, north being up on the screen.</summary>
[Flags]
enum Neighbours
{
    None = 0,
    N = 1,
    E = 2,
    S = 4,
    W = 8,
    NE = 16,
    SE = 32,
    SW = 64,
    NW = 128,
    Sides = N | E | S | W,
    Diagonals = NE | SE | SW | NW,
}
