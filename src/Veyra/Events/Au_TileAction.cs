namespace Veyra.Events;

/// <summary>What happened to the tile of a sound cue. The names are data: sounds are named after them.</summary>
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
