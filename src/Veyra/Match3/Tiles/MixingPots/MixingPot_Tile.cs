namespace Veyra.Match3;

/// <summary>Fills up with the matches beside it, and then paints gems in its colour.</summary>
public sealed class MixingPot_Tile(TileColour _spawnColour, ITileArchetype _archetype, Int2 _position, int _health, Int2 _size, Match3Level.LevelTile _levelTile)
    : Tile(_archetype, _position, _health, _size, _levelTile), IColourSource
{
    /// <summary>Since it was last emptied.</summary>
    public int MixCount;

    public TileColour SpawnColour { get; } = _spawnColour;

    public override int LayoutHash => base.LayoutHash * 31 + MixCount;
}
