namespace Veyra.Match3;

/// <summary>Makes the teleports of one number.</summary>
public class ConveyorBeltTeleport_CellFactory : Standard_CellFactory
{
    [Authored] internal int receiverId;

    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new ConveyorBeltTeleport_Cell(CellArchetype, _position, Size, Gravity, StartingHealth, _entry) { ReceiverId = receiverId };
}
