using Larkspur.Events;

namespace Veyra.Match3;

/// <summary>
/// Conveyor belts: after every move each closed loop carries its tiles one square on. The first belt of a loop that holds a
/// tile moves the whole loop.
/// </summary>
public class ConveyorBelt_CellArchetype : CellArchetype<ConveyorBelt_Cell>
{
    protected override void OnCellRestAfterMove(ConveyorBelt_Cell _cell, BoardState _boardState)
    {
        if (!ConveyorCanMove(_cell, _boardState)) return;
        MoveLoop(_cell, _boardState);
        if (_boardState.FiresEvents) EventManager.Fire("ConveyorBeltMove", this);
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
            if (!passed.Add(belt)) throw new InvalidOperationException($"Invalid conveyor loop layout, check near cell ({belt.Position.X}, {belt.Position.Y})");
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

    static ConveyorBeltTeleport_Cell? TeleportAt(Int2 position, int layer, BoardState boardState) => CellAt(position, layer, boardState) as ConveyorBeltTeleport_Cell;

    static Cell? CellAt(Int2 position, int layer, BoardState boardState) =>
        boardState.Positioning.IsInsideBoard(position) ? boardState.Cells[position.X, position.Y, layer] : null;
}
