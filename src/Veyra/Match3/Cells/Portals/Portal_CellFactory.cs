namespace Veyra.Match3;

/// <summary>Makes the portals of one number.</summary>
public class Portal_CellFactory : CellFactory
{
    [Authored] internal int receiverId;

    /// <summary>Where tiles would fall without a receiver, and how the portal is turned.</summary>
    [Authored] internal Direction gravity = Direction.Down;

    public int ReceiverId => receiverId;

    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new Portal_Cell(CellArchetype, _position, gravity, _entry) { ReceiverId = receiverId };
}
