namespace Veyra.Match3;

/// <summary>Makes belts of one direction.</summary>
public class ConveyorBelt_CellFactory : Standard_CellFactory
{
    [Authored] internal Direction conveyorDirection;

    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new ConveyorBelt_Cell(CellArchetype, _position, Size, Gravity, StartingHealth, _entry) { ConveyorDirection = conveyorDirection };
}
