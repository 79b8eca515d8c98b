namespace Veyra.Match3;

/// <summary>Exits of portals. They do nothing by themselves.</summary>
public class PortalReceiver_CellArchetype : CellArchetype<PortalReceiver_Cell>
{
    protected override string GetCellCode(PortalReceiver_Cell _cell) => $"{ItemCode}{_cell.ReceiverId}";
}
