namespace Veyra.Match3;

/// <summary>Teleports of belts. Each finds its exit when the level starts.</summary>
public class ConveyorBeltTeleport_CellArchetype : CellArchetype<ConveyorBeltTeleport_Cell>
{
    protected override void OnCellSpawned(ConveyorBeltTeleport_Cell _cell, Tile? _tile, BoardState _boardState)
    {
        foreach (var cell in _boardState.AllCells)
        {
            if (cell is not ConveyorBeltReceiver_Cell receiver || receiver.ReceiverId != _cell.ReceiverId) continue;
            _cell.OutputBelt = BeltBeside(receiver, _boardState.Cells);
            if (_cell.OutputBelt is not null) return;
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
