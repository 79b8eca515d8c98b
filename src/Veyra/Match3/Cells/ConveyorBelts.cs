using Larkspur.Events;

namespace Veyra.Match3;

/// <summary>One square of a conveyor belt.</summary>
public class ConveyorBelt_Cell(ICellArchetype archetype, Int3 position, Int2 size, Direction gravity, int health,
    Match3Level.LevelCell levelCell)
    : Cell(archetype, position, size, gravity, health, levelCell)
{
    /// <summary>Which way it carries its tile.</summary>
    public Direction ConveyorDirection;

    /// <summary>The board's tick in which it last moved.</summary>
    public uint LastMoveTick;
}

/// <summary>
/// Conveyor belts: after every move, each closed loop moves its tiles on by one square. In each loop, the first belt
/// that holds a tile moves them all.
/// </summary>
public class ConveyorBelt_CellArchetype : CellArchetype<ConveyorBelt_Cell>
{
    protected override void OnCellRestAfterMove(ConveyorBelt_Cell cell, BoardState boardState)
    {
        if (!ConveyorCanMove(cell, boardState)) return;
        MoveLoop(cell, boardState);
        if (boardState.FiresEvents) EventManager.Fire("ConveyorBeltMove", this);
    }

    static bool ConveyorCanMove(ConveyorBelt_Cell start, BoardState boardState)
    {
        if (start.LastMoveTick == boardState.TickCount || boardState.Tiles[start.Position.XY] is null) return false;
        var passed = new HashSet<ConveyorBelt_Cell>();
        int layer = start.Position.Z;
        var target = TargetOf(start);
        while (true)
        {
            if (!boardState.Positioning.CellCanAcceptTile(target) && TeleportAt(target, layer, boardState) is null) return false;
            if (NextBelt(target, layer, boardState) is not { } belt) return false;
            if (belt == start) return true;
            if (!passed.Add(belt))
                throw new InvalidOperationException(
                    $"Invalid conveyor loop layout, check near cell ({belt.Position.X}, {belt.Position.Y})");
            target = TargetOf(belt);
        }
    }

    static void MoveLoop(ConveyorBelt_Cell start, BoardState boardState)
    {
        int layer = start.Position.Z;
        var carried = boardState.Tiles[start.Position.XY];
        for (var belt = start; belt is not null && belt.LastMoveTick != boardState.TickCount;)
        {
            belt.LastMoveTick = boardState.TickCount;
            var target = TargetOf(belt);
            var output = TeleportAt(target, layer, boardState)?.OutputBelt;
            if (output is not null) target = output.Position.XY;
            var next = boardState.Tiles[target];
            boardState.Tiles[target] = carried;
            if (carried is not null)
            {
                carried.Position = target;
                var shown = output is null ? AnimationType.TileShiftPosition : AnimationType.TileConveyorTeleport;
                carried.RunAnimation(new(shown, carried, null, target, 0), null, boardState);
            }
            belt = NextBelt(target, layer, boardState);
            carried = next;
        }
    }

    static Int2 TargetOf(ConveyorBelt_Cell belt) => DirectionUtils.AddDirection(belt.Position.XY, belt.ConveyorDirection);

    static ConveyorBelt_Cell? NextBelt(Int2 position, int layer, BoardState boardState) => CellAt(position, layer, boardState) switch
    {
        ConveyorBelt_Cell belt => belt,
        ConveyorBeltTeleport_Cell teleport => teleport.OutputBelt,
        _ => null,
    };

    static ConveyorBeltTeleport_Cell? TeleportAt(Int2 position, int layer, BoardState boardState) =>
        CellAt(position, layer, boardState) as ConveyorBeltTeleport_Cell;

    static Cell? CellAt(Int2 position, int layer, BoardState boardState) =>
        boardState.Positioning.IsInsideBoard(position) ? boardState.Cells[position.X, position.Y, layer] : null;
}

/// <summary>Makes belts of one direction.</summary>
public class ConveyorBelt_CellFactory : Standard_CellFactory
{
    [Authored] internal Direction conveyorDirection;

    public override Cell CreateCell(Int3 position, Match3Level.LevelCell entry) =>
        new ConveyorBelt_Cell(CellArchetype, position, Size, Gravity, StartingHealth, entry) { ConveyorDirection = conveyorDirection };
}

/// <summary>Marks the belt beside it as the exit of a teleport.</summary>
public class ConveyorBeltReceiver_Cell(ICellArchetype archetype, Int3 position, Int2 size, Direction gravity, int health,
    Match3Level.LevelCell levelCell)
    : Cell(archetype, position, size, gravity, health, levelCell)
{
    /// <summary>The number that it shares with its teleports.</summary>
    public int ReceiverId;
}

/// <summary>Exits of belts. They do nothing by themselves.</summary>
public class ConveyorBeltReceiver_CellArchetype : CellArchetype<ConveyorBeltReceiver_Cell>;

/// <summary>Makes receivers with a given number.</summary>
public class ConveyorBeltReceiver_CellFactory : Standard_CellFactory
{
    [Authored] internal int receiverId;

    public int ReceiverId => receiverId;

    public override Cell CreateCell(Int3 position, Match3Level.LevelCell entry) =>
        new ConveyorBeltReceiver_Cell(CellArchetype, position, Size, Gravity, StartingHealth, entry) { ReceiverId = receiverId };
}

/// <summary>The end of a belt that continues elsewhere.</summary>
public class ConveyorBeltTeleport_Cell(ICellArchetype archetype, Int3 position, Int2 size, Direction gravity, int health,
    Match3Level.LevelCell levelCell)
    : Cell(archetype, position, size, gravity, health, levelCell)
{
    /// <summary>The number that it shares with its receiver.</summary>
    public int ReceiverId;

    /// <summary>The belt on which its tiles continue, if any.</summary>
    public ConveyorBelt_Cell? OutputBelt;

    /// <inheritdoc/>
    protected internal override void OnBoardCopied(BoardCopy copy)
    {
        base.OnBoardCopied(copy);
        OutputBelt = (ConveyorBelt_Cell?)copy.Of(OutputBelt);
    }
}

/// <summary>Teleports of belts. Each finds its exit when the level starts.</summary>
public class ConveyorBeltTeleport_CellArchetype : CellArchetype<ConveyorBeltTeleport_Cell>
{
    protected override void OnCellSpawned(ConveyorBeltTeleport_Cell entrance, Tile? tile, BoardState boardState)
    {
        foreach (var cell in boardState.AllCells)
        {
            if (cell is not ConveyorBeltReceiver_Cell receiver || receiver.ReceiverId != entrance.ReceiverId) continue;
            entrance.OutputBelt = BeltBeside(receiver, boardState.Cells);
            if (entrance.OutputBelt is not null) return;
        }
    }

    static ConveyorBelt_Cell? BeltBeside(Cell receiver, CellGrid cells)
    {
        foreach (var step in DirectionUtils.DirectionVectors)
        {
            var place = receiver.Position.XY + step;
            if (cells.Contains(place.X, place.Y) && cells[place.X, place.Y, receiver.Position.Z] is ConveyorBelt_Cell belt) return belt;
        }
        return null;
    }
}

/// <summary>Makes teleports with a given number.</summary>
public class ConveyorBeltTeleport_CellFactory : Standard_CellFactory
{
    [Authored] internal int receiverId;

    public override Cell CreateCell(Int3 position, Match3Level.LevelCell entry) =>
        new ConveyorBeltTeleport_Cell(CellArchetype, position, Size, Gravity, StartingHealth, entry) { ReceiverId = receiverId };
}
