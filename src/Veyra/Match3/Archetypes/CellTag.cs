namespace Veyra.Match3;

/// <summary>Free labels by which rules and looks tell kinds of cells apart. The numbers are stored in content.</summary>
public enum CellTag
{
    Lock = 0,
    Carpet = 1,
    Collectable = 2,
    Obstacle = 3,
    DamageSpreadable = 4,
    Blocker = 5,
    Layout = 6,
}
