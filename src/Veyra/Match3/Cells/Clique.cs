namespace Veyra.Match3;

/// <summary>A plain square that belongs to a group.</summary>
public class Clique_Cell(ICellArchetype _archetype, Int3 _position, Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, Int2.One, Direction.Down, 1, _levelCell)
{
    public int CliqueId;
}

/// <summary>Squares in groups. They behave like plain ones.</summary>
public class Clique_CellArchetype : CellArchetype<Clique_Cell>;

/// <summary>Makes the squares of one group.</summary>
public class Clique_CellFactory : CellFactory
{
    [Authored] internal int cliqueId;

    /// <summary>Marks the group for those who build levels.</summary>
    [Authored] internal Color cliqueColour = Color.White;

    public int CliqueId => cliqueId;

    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new Clique_Cell(CellArchetype, _position, _entry) { CliqueId = cliqueId };
}
