namespace Veyra.Match3;

/// <summary>Fills up with the matches beside it, and then strikes three squares that help the player.</summary>
public sealed class Assist_Tile(ITileArchetype _archetype, Int2 _position, int _health, Int2 _size, Match3Level.LevelTile _levelTile)
    : Tile(_archetype, _position, _health, _size, _levelTile)
{
    /// <summary>Goes on counting while it fires, which it does once.</summary>
    public int FillAmount;

    public override int LayoutHash => base.LayoutHash * 31 + FillAmount;
}
