namespace Veyra.Match3;

/// <summary>Makes police tapes.</summary>
public class PoliceTape_CellFactory : Standard_CellFactory
{
    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new Lock_Cell(CellArchetype, _position, Size, Gravity, StartingHealth, _entry);
}
