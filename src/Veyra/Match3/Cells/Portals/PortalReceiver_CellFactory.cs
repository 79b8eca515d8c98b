namespace Veyra.Match3;

/// <summary>Makes the receiver of one number.</summary>
public class PortalReceiver_CellFactory : CellFactory
{
    [Authored] internal int receiverId;

    [Authored] internal Direction gravity = Direction.Down;

    public int ReceiverId => receiverId;

    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new PortalReceiver_Cell(CellArchetype, _position, gravity, _entry) { ReceiverId = receiverId };
}
