namespace Veyra.Match3;

/// <summary>Squares in groups. They behave like plain ones.</summary>
public class Clique_CellArchetype : CellArchetype<Clique_Cell>;
