namespace Veyra.Match3;

/// <summary>A lamp that goes, together with its group, when all of the group are lit.</summary>
public sealed class Lantern_Tile : Tile
{
    public readonly int LanternGroup;

    /// <summary>Lit, for good.</summary>
    public bool LanternActive;

    public Lantern_Tile(ITileArchetype _archetype, Int2 _position, int _health, Int2 _size, Match3Level.LevelTile _levelTile)
        : base(_archetype, _position, _health, _size, _levelTile)
    {
        LanternGroup = GetParameter<int>(0);
        LanternActive = GetParameter<bool>(1);
    }

    public override int LayoutHash => base.LayoutHash * 31 + (LanternActive ? 1 : 0);
}
