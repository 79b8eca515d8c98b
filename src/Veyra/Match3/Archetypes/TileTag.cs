namespace Veyra.Match3;

/// <summary>Free labels by which rules and looks tell kinds of tiles apart. The numbers are stored in content.</summary>
public enum TileTag
{
    StandardColour = 0,
    Bomb = 1,
    Obstacle = 2,
    Blocker = 3,
    BlockerDrop = 4,
    GravityCollectable = 5,
}
