namespace Veyra.Match3;

/// <summary>Makes the receiver of one number.</summary>
public class ConveyorBeltReceiver_CellFactory : Standard_CellFactory
{
    [Authored] internal int receiverId;

    public int ReceiverId => receiverId;

    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new ConveyorBeltReceiver_Cell(CellArchetype, _position, Size, Gravity, StartingHealth, _entry) { ReceiverId = receiverId };
}
