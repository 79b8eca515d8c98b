namespace Veyra.Match3;

/// <summary>Plain cells: all they do follows from their flags.</summary>
public class Standard_CellArchetype : CellArchetype<Cell>;
