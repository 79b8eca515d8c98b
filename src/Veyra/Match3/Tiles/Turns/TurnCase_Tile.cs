namespace Veyra.Match3;

/// <summary>A case that opens and closes by turns, and breaks only while it is open.</summary>
public sealed class TurnCase_Tile : Tile
{
    /// <summary>Open.</summary>
    public bool Active;

    public TurnCase_Tile(ITileArchetype _archetype, Int2 _position, int _health, Match3Level.LevelTile _entry)
        : base(_archetype, _position, _health, Int2.One, _entry) => Active = GetParameter<bool>(0);

    public override int LayoutHash => base.LayoutHash * 31 + (Active ? 1 : 0);
}
