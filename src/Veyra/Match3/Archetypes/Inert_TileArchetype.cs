namespace Veyra.Match3;

/// <summary>Tiles that do nothing but stand in the way.</summary>
public class Inert_TileArchetype : TileArchetype<Tile>;
