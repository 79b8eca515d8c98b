namespace Veyra.Match3;

public enum CellState
{
    AtRest = 0,
    /// <summary>Leaves the board in the next clearing.</summary>
    Destroyed = 1,
}
