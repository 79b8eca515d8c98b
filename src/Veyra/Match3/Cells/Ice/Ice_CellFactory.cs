namespace Veyra.Match3;

/// <summary>Makes ice.</summary>
public class Ice_CellFactory : Standard_CellFactory
{
    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new Ice_Cell(CellArchetype, _position, Size, Gravity, StartingHealth, _entry);
}
