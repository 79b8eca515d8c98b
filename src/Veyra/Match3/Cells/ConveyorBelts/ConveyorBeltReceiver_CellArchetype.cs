namespace Veyra.Match3;

/// <summary>Exits of belts. They do nothing by themselves.</summary>
public class ConveyorBeltReceiver_CellArchetype : CellArchetype<ConveyorBeltReceiver_Cell>;
