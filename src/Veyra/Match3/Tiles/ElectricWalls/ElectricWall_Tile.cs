namespace Veyra.Match3;

/// <summary>A blocker that goes once every wall of its kind on the board is switched on.</summary>
public sealed class ElectricWall_Tile : Tile
{
    /// <summary>Switched on, for good.</summary>
    public bool Active;

    public ElectricWall_Tile(ITileArchetype _archetype, Int2 _position, int _health, Match3Level.LevelTile _levelTile)
        : base(_archetype, _position, _health, Int2.One, _levelTile)
    {
        // One that is made during play has no values, and begins switched off.
        if (TileParameters.Length > 0) Active = GetParameter<bool>(0);
    }

    public override int LayoutHash => base.LayoutHash * 31 + (Active ? 1 : 0);
}
