namespace Veyra.Events;

/// <summary>A rainbow combination is about to put a bomb in place of a tile.</summary>
public struct RainbowCreateBombEvent;
