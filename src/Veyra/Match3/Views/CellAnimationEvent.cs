namespace Veyra.Match3;

/// <summary>Asks the view to animate a cell.</summary>
public struct CellAnimationEvent(AnimationType _type, Cell _cell)
{
    public Cell Cell = _cell;
    public AnimationType Type = _type;
    public object? Data;
}
