namespace Veyra.Core;

/// <summary>The boosters a player can own. The first four are used before a level, the last three within one.</summary>
public enum BoosterType
{
    Homing = 1,
    Rocket = 2,
    Bomb = 4,
    Rainbow = 8,
    Stapler = 9,
    SpiralBomb = 10,
    Wildcard = 11,
}
