namespace Veyra.Match3;

/// <summary>A plain square that belongs to a group.</summary>
public class Clique_Cell(ICellArchetype archetype, Int3 position, Match3Level.LevelCell levelCell)
    : Cell(archetype, position, Int2.One, Direction.Down, 1, levelCell)
{
    public int CliqueId;
}

/// <summary>Squares in groups. They behave like plain ones.</summary>
public class Clique_CellArchetype : CellArchetype<Clique_Cell>;

/// <summary>Makes the squares of one group.</summary>
public class Clique_CellFactory : CellFactory
{
    [Authored] internal int cliqueId;

    /// <summary>Marks the group for level designers.</summary>
    [Authored] internal Color cliqueColour = Color.White;

    public int CliqueId => cliqueId;

    public override Cell CreateCell(Int3 position, Match3Level.LevelCell entry) =>
        new Clique_Cell(CellArchetype, position, entry) { CliqueId = cliqueId };
}
