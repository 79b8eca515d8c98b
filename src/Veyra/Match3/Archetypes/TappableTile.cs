namespace Veyra.Match3;

/// <summary>A tile that the player sets off with a tap.</summary>
public class TappableTile(ITileArchetype archetype, Int2 position, int health, Match3Level.LevelTile entry)
    : Tile(archetype, position, health, Int2.One, entry), ITappableTile;
