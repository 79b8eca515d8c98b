namespace Veyra.Match3;

/// <summary>Marks the belt beside it as the one on which tiles of a teleport go on.</summary>
public class ConveyorBeltReceiver_Cell(ICellArchetype _archetype, Int3 _position, Int2 _size, Direction _gravity, int _health, Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, _size, _gravity, _health, _levelCell)
{
    /// <summary>The number that it shares with its teleports.</summary>
    public int ReceiverId;
}
