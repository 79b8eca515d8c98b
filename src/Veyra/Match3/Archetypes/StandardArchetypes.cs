namespace Veyra.Match3;

/// <summary>Plain cells, whose flags determine all they do.</summary>
public class Standard_CellArchetype : CellArchetype<Cell>;

/// <summary>Plain tiles, whose flags determine all they do.</summary>
public class Standard_TileArchetype : TileArchetype<Tile>;

/// <summary>Tiles that do nothing but stand in the way.</summary>
public class Inert_TileArchetype : TileArchetype<Tile>;

/// <summary>A tile that the player sets off with a tap.</summary>
public class TappableTile(ITileArchetype archetype, Int2 position, int health, Match3Level.LevelTile entry)
    : Tile(archetype, position, health, Int2.One, entry), ITappableTile;
