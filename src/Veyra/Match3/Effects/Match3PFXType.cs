namespace Veyra.Match3;

/// <summary>The particle effects of the board.</summary>
public enum Match3PFXType
{
    Bomb = 0,
    HomingBomb = 1,
    LargeBomb = 2,
    Rocket = 3,
    HomingBombInitialBlast = 4,
    Swipe = 10,
}
