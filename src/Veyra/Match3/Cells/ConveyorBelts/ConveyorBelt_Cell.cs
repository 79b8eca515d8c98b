namespace Veyra.Match3;

/// <summary>One square of a conveyor belt.</summary>
public class ConveyorBelt_Cell(ICellArchetype _archetype, Int3 _position, Int2 _size, Direction _gravity, int _health, Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, _size, _gravity, _health, _levelCell)
{
    /// <summary>Where it carries its tile.</summary>
    public Direction ConveyorDirection;

    /// <summary>The board's tick in which it last moved.</summary>
    public uint LastMoveTick;
}
