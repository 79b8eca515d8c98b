using System.Numerics;
using Veyra.Match3;

namespace Veyra.Events;

/// <summary>The board is at rest and waits for the player's move. The last move's combo count is still available.</summary>
public struct BoardAtRestEvent;

/// <summary>A cell's goal item has been collected.</summary>
public struct CellCollectedEvent;

/// <summary>A cell with a view of its own has been destroyed on screen.</summary>
public struct CellDestroyedEvent
{
    public Cell Cell;

    /// <summary>The world position of its view.</summary>
    public Vector3 Position;
}

/// <summary>A collectable tile has been collected.</summary>
public struct TileCollectedEvent;

/// <summary>A tile jumps from one end of a conveyor belt to the other.</summary>
public struct TileConveyorTeleportEvent;

/// <summary>The destruction of a tile is shown.</summary>
public struct TileDestroyedEvent
{
    /// <summary>The tile's colour, if it is a coloured gem.</summary>
    public TileColour? Colour;

    public Tile Tile;

    /// <summary>The world position of its view; zero when it has none.</summary>
    public Vector3 TilePosition;
}

/// <summary>A tile starts falling to its next square.</summary>
public struct TileFallEvent;

/// <summary>A falling tile comes to rest.</summary>
public struct TileLandedEvent;

/// <summary>A match has been resolved on the board in play.</summary>
public struct TileMatchEvent
{
    /// <summary>Matches since the board last came to rest, this one included.</summary>
    public int CurrentMatchStreak;

    public TileColour TileColour;

    public int TileCount;

    /// <summary>The match's own tiles, not a copy.</summary>
    public Tile[] Tiles;
}

/// <summary>A tile is replaced by a mixing pot.</summary>
public struct TileReplacedEvent;

/// <summary>A conveyor belt moves a tile by one square.</summary>
public struct TileShiftPositionEvent;

/// <summary>A new tile appears, except when the board is first filled.</summary>
public struct TileSpawnedEvent;

/// <summary>A tile's sound cue.</summary>
public struct Au_Match3TileBaseEvent(Au_TileTypes item, Au_TileAction action)
{
    public Au_TileTypes itemId = item;
    public Au_TileAction action = action;
}

/// <summary>What happened to the tile of a sound cue. These names are part of the sounds' names.</summary>
public enum Au_TileAction
{
    Created = 0,
    Turn = 1,
    Damaged = 2,
    Destroyed = 3,
    Collected = 4,
    TickOnCountdown = 5,
    LastTickOnCountdown = 6,
    Explode = 7,
}

/// <summary>The kind of tile of a sound cue. These names are part of the sounds' names.</summary>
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

/// <summary>A gravity-swap tile has gone off.</summary>
public struct GravitySwapEvent;

/// <summary>A lock has been damaged and still holds.</summary>
public struct LockDamagedEvent;

/// <summary>A piece of the board in play has counted as cleared.</summary>
public struct Match3ItemClearedEvent
{
    /// <summary>The name of the piece's archetype.</summary>
    public string ItemId;
}

/// <summary>A counter of a level's goals has changed on the screen.</summary>
public struct GoalCounterUpdatedEvent;
