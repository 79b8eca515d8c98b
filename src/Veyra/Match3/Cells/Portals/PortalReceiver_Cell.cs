namespace Veyra.Match3;

/// <summary>The square on which tiles of a portal arrive.</summary>
public class PortalReceiver_Cell(ICellArchetype _archetype, Int3 _position, Direction _gravity, Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, Int2.One, _gravity, 1, _levelCell)
{
    /// <summary>The number that it shares with its portals.</summary>
    public int ReceiverId;
}
