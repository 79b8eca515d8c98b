namespace Veyra.Match3;

/// <summary>Asks the view to animate a cell.</summary>
public struct CellAnimationEvent(AnimationType type, Cell cell)
{
    public Cell Cell = cell;
    public AnimationType Type = type;
    public object? Data;
}
