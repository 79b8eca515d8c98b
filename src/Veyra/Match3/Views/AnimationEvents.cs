namespace Veyra.Match3;

/// <summary>The animations that a board requests from its view.</summary>
public enum AnimationType
{
    /// <summary>The piece isn't animating.</summary>
    None = 0,
    TileFall = 1,
    TileLanded = 2,
    TileMatched = 3,
    TileSpawned = 4,
    TileDestroyed = 5,
    TileCollected = 6,
    TileReplace = 7,
    TileShiftPosition = 8,
    TileConveyorTeleport = 9,
    CellCollected = 10,
    CellDestroyed = 11,
    LockDamaged = 12,
    GravitySwap = 13,
    AssistTileTrigger = 14,
    AssistTileTarget = 15,
    AssistTileIncremented = 16,
    HomingBomb = 17,
    HomingBombNewFlyout = 18,
    HomingBombInitial = 19,
    BombExplode = 20,
    BombExplodeParticlesOnly = 21,
    BombComboExplode = 22,
    /// <summary>The only one for the board as a whole.</summary>
    SmallBombExplode = 23,
    HorizontalRocket = 24,
    VerticalRocket = 25,
    QuadRocket = 26,
    TripleRowQuadRocket = 27,
    BoosterCombine = 28,
    RainbowBombCharging = 29,
    RainbowTargetColour = 30,
    RainbowCreateBombCharging = 31,
    RainbowCreateBomb = 32,
    RainbowBombExplode = 33,
    RainbowDoubleBombExplode = 34,
    MixingPotFilled = 35,
    WildcardMatched = 36,
    TurnBombCountdown = 37,
    TurnBombExplode = 38,
    TurnCaseSwap = 39,
}

/// <summary>Asks the view to show something at a position on the board.</summary>
public struct BoardAnimationEvent(AnimationType type, Tile? target, Int2 targetPos, float animTime)
{
    public AnimationType Type = type;
    public Tile? Target = target;
    public Int2 TargetPos = targetPos;

    /// <summary>In seconds; 0 if the view chooses.</summary>
    public float AnimTime = animTime;

    public object? Data;
}

/// <summary>Asks the view to animate a cell.</summary>
public struct CellAnimationEvent(AnimationType type, Cell cell)
{
    public Cell Cell = cell;
    public AnimationType Type = type;
    public object? Data;
}

/// <summary>Asks the view to animate a tile.</summary>
public struct TileAnimationEvent(AnimationType type, Tile tile, object? data, Tile? target, Int2 targetPos, float animTime)
{
    public Tile Tile = tile;
    public AnimationType Type = type;

    /// <summary>A second tile: the partner in a combination, or the target of a flight.</summary>
    public Tile? Target = target;

    public Int2 TargetPos = targetPos;

    /// <summary>The duration in seconds, if the rules set it; 0 if the view chooses.</summary>
    public float AnimTime = animTime;

    /// <summary>The index of a homing bomb's flight, for requests that concern one.</summary>
    public object? Data = data;

    public TileAnimationEvent(AnimationType type, Tile tile, Tile? target = null, Int2 targetPos = default, float animTime = 0)
        : this(type, tile, null, target, targetPos, animTime) { }
}
