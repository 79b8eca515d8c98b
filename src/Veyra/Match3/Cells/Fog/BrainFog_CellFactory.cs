namespace Veyra.Match3;

/// <summary>Makes squares with fog.</summary>
public class BrainFog_CellFactory : Standard_CellFactory
{
    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new BrainFog_Cell(CellArchetype, _position, Size, Gravity, StartingHealth, _entry);
}
