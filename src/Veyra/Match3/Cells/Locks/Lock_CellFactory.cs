namespace Veyra.Match3;

/// <summary>Makes locks.</summary>
public class Lock_CellFactory : Standard_CellFactory
{
    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new Lock_Cell(CellArchetype, _position, Size, Gravity, StartingHealth, _entry);
}
