namespace Veyra.Match3;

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
