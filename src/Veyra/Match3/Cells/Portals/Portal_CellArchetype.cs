namespace Veyra.Match3;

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
