namespace Veyra.Events;

/// <summary>A tile's sound cue.</summary>
public struct Au_Match3TileBaseEvent(Au_TileTypes _item, Au_TileAction _action)
{
    public Au_TileTypes itemId = _item;
    public Au_TileAction action = _action;
}
