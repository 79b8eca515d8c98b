namespace Veyra.Events;

/// <summary>The tile kind of a sound cue. The names are data: sounds are named after them.</summary>
public enum Au_TileTypes
{
    Bomb = 0,
    HomingBomb = 1,
    LargeBomb = 2,
    RainbowBomb = 3,
    VerticalRowBomb = 4,
    HorizontalRowBomb = 5,
    StandardColour = 6,
    Box = 7,
    MixingPot = 8,
    GravitySwap = 9,
    BlockerDrop = 10,
    BombDamageOnly = 11,
    CollectionBasket = 12,
    FixedCollectable = 13,
    Impenetrable = 14,
    Lock = 15,
    Carpet = 16,
    SpreadableCarpet = 17,
    HiddenCollectable = 18,
    ConveyorBelt = 19,
    Assist = 20,
    GravityCollectable = 21,
    SpiralBomb = 22,
    MakeupCase = 23,
    TurnBomb = 24,
    None = 25,
}
