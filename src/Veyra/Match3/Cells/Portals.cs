namespace Veyra.Match3;

/// <summary>A hole through which tiles fall to another place.</summary>
public class Portal_Cell(ICellArchetype archetype, Int3 position, Direction gravity, Match3Level.LevelCell levelCell)
    : Cell(archetype, position, Int2.One, gravity, 1, levelCell)
{
    /// <summary>The number that it shares with its receiver.</summary>
    public int ReceiverId;

    /// <summary>Where its tiles come out, if anywhere.</summary>
    public PortalReceiver_Cell? ReceiverCell;

    /// <inheritdoc/>
    protected internal override void OnBoardCopied(BoardCopy copy)
    {
        base.OnBoardCopied(copy);
        ReceiverCell = (PortalReceiver_Cell?)copy.Of(ReceiverCell);
    }
}

/// <summary>Portals: whatever falls into one keeps falling from its receiver.</summary>
public class Portal_CellArchetype : CellArchetype<Portal_Cell>
{
    protected override string GetCellCode(Portal_Cell cell) => $"{ItemCode}{cell.ReceiverId}";

    protected override Int2 GetCellFallPosition(Portal_Cell cell, BoardState boardState) =>
        cell.ReceiverCell?.Position.XY ?? base.GetCellFallPosition(cell, boardState);

    protected override void OnCellSpawned(Portal_Cell entrance, Tile? tile, BoardState boardState)
    {
        foreach (var cell in boardState.AllCells)
        {
            if (cell is not PortalReceiver_Cell receiver || receiver.ReceiverId != entrance.ReceiverId) continue;
            entrance.ReceiverCell = receiver;
            // The search for moves before the start has filled the cache.
            boardState.Positioning.ClearCellCache();
            return;
        }
    }
}

/// <summary>Makes portals with a given number.</summary>
public class Portal_CellFactory : CellFactory
{
    [Authored] internal int receiverId;

    /// <summary>Where tiles fall without a receiver, and which way the portal faces.</summary>
    [Authored] internal Direction gravity = Direction.Down;

    public int ReceiverId => receiverId;

    public override Cell CreateCell(Int3 position, Match3Level.LevelCell entry) =>
        new Portal_Cell(CellArchetype, position, gravity, entry) { ReceiverId = receiverId };
}

/// <summary>The square where tiles from a portal arrive.</summary>
public class PortalReceiver_Cell(ICellArchetype archetype, Int3 position, Direction gravity, Match3Level.LevelCell levelCell)
    : Cell(archetype, position, Int2.One, gravity, 1, levelCell)
{
    /// <summary>The number that it shares with its portals.</summary>
    public int ReceiverId;
}

/// <summary>Exits of portals. They do nothing by themselves.</summary>
public class PortalReceiver_CellArchetype : CellArchetype<PortalReceiver_Cell>
{
    protected override string GetCellCode(PortalReceiver_Cell cell) => $"{ItemCode}{cell.ReceiverId}";
}

/// <summary>Makes receivers with a given number.</summary>
public class PortalReceiver_CellFactory : CellFactory
{
    [Authored] internal int receiverId;

    [Authored] internal Direction gravity = Direction.Down;

    public int ReceiverId => receiverId;

    public override Cell CreateCell(Int3 position, Match3Level.LevelCell entry) =>
        new PortalReceiver_Cell(CellArchetype, position, gravity, entry) { ReceiverId = receiverId };
}
