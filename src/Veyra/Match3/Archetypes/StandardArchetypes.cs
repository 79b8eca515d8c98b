namespace Veyra.Match3;

/// <summary>Plain cells: all they do follows from their flags.</summary>
public class Standard_CellArchetype : CellArchetype<Cell>;

/// <summary>Plain tiles: all they do follows from their flags.</summary>
public class Standard_TileArchetype : TileArchetype<Tile>;

/// <summary>Tiles that do nothing but stand in the way.</summary>
public class Inert_TileArchetype : TileArchetype<Tile>;

/// <summary>A tile that the player sets off with a tap.</summary>
public class TappableTile(ITileArchetype _archetype, Int2 _position, int _health, Match3Level.LevelTile _entry)
    : Tile(_archetype, _position, _health, Int2.One, _entry), ITappableTile;
