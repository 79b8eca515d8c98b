namespace Veyra.Match3;

/// <summary>A plain square that belongs to a group.</summary>
public class Clique_Cell(ICellArchetype _archetype, Int3 _position, Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, Int2.One, Direction.Down, 1, _levelCell)
{
    public int CliqueId;
}
