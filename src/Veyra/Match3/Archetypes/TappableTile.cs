namespace Veyra.Match3;

/// <summary>A tile that the player sets off with a tap.</summary>
public class TappableTile(ITileArchetype _archetype, Int2 _position, int _health, Match3Level.LevelTile _entry)
    : Tile(_archetype, _position, _health, Int2.One, _entry), ITappableTile;
