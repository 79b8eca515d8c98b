namespace Veyra.Match3;

/// <summary>Plain tiles: all they do follows from their flags.</summary>
public class Standard_TileArchetype : TileArchetype<Tile>;
