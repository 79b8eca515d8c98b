namespace Veyra.Match3;

/// <summary>A hole through which tiles fall to another place.</summary>
public class Portal_Cell(ICellArchetype _archetype, Int3 _position, Direction _gravity, Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, Int2.One, _gravity, 1, _levelCell)
{
    /// <summary>The number that it shares with its receiver.</summary>
    public int ReceiverId;

    /// <summary>Where its tiles go on, if anywhere.</summary>
    public PortalReceiver_Cell? ReceiverCell;

    /// <inheritdoc/>
    protected internal override void OnBoardCopied(BoardCopy _copy)
    {
        base.OnBoardCopied(_copy);
        ReceiverCell = (PortalReceiver_Cell?)_copy.Of(ReceiverCell);
    }
}

/// <summary>Portals: whatever falls into one goes on falling from its receiver.</summary>
public class Portal_CellArchetype : CellArchetype<Portal_Cell>
{
    protected override string GetCellCode(Portal_Cell _cell) => $"{ItemCode}{_cell.ReceiverId}";

    protected override Int2 GetCellFallPosition(Portal_Cell _cell, BoardState _boardState) =>
        _cell.ReceiverCell?.Position.XY ?? base.GetCellFallPosition(_cell, _boardState);

    protected override void OnCellSpawned(Portal_Cell _cell, Tile? _tile, BoardState _boardState)
    {
        foreach (var cell in _boardState.AllCells)
        {
            if (cell is not PortalReceiver_Cell receiver || receiver.ReceiverId != _cell.ReceiverId) continue;
            _cell.ReceiverCell = receiver;
            // Moves were sought on the board before it started.
            _boardState.Positioning.ClearCellCache();
            return;
        }
    }
}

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

/// <summary>The square on which tiles of a portal arrive.</summary>
public class PortalReceiver_Cell(ICellArchetype _archetype, Int3 _position, Direction _gravity, Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, Int2.One, _gravity, 1, _levelCell)
{
    /// <summary>The number that it shares with its portals.</summary>
    public int ReceiverId;
}

/// <summary>Exits of portals. They do nothing by themselves.</summary>
public class PortalReceiver_CellArchetype : CellArchetype<PortalReceiver_Cell>
{
    protected override string GetCellCode(PortalReceiver_Cell _cell) => $"{ItemCode}{_cell.ReceiverId}";
}

/// <summary>Makes the receiver of one number.</summary>
public class PortalReceiver_CellFactory : CellFactory
{
    [Authored] internal int receiverId;

    [Authored] internal Direction gravity = Direction.Down;

    public int ReceiverId => receiverId;

    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new PortalReceiver_Cell(CellArchetype, _position, gravity, _entry) { ReceiverId = receiverId };
}
