namespace Veyra.Match3;

public enum BombType
{
    Homing = 0,
    Large = 1,
    HorizontalRow = 2,
    VerticalRow = 3,
    Rainbow = 4,
}
