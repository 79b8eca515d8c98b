namespace Veyra.Match3;

/// <summary>A lamp that goes, together with its group, when all of the group are lit.</summary>
public sealed class Lantern_Tile : Tile
{
    public readonly int LanternGroup;

    /// <summary>Lit, for good.</summary>
    public bool LanternActive;

    public Lantern_Tile(ITileArchetype archetype, Int2 position, int health, Int2 size, Match3Level.LevelTile levelTile)
        : base(archetype, position, health, size, levelTile)
    {
        LanternGroup = GetParameter<int>(0);
        LanternActive = GetParameter<bool>(1);
    }

    public override int LayoutHash => base.LayoutHash * 31 + (LanternActive ? 1 : 0);
}

/// <summary>Lanterns: a match beside one or a hit lights it. When a whole group is lit, it goes.</summary>
public class Lantern_TileArchetype : ReactingTileArchetype<Lantern_Tile>
{
    protected override void React(Lantern_Tile tile, BoardState boardState)
    {
        tile.LanternActive = true;
        if (AllLanternsInGroupIlluminated(tile.LanternGroup, boardState)) DestroyLanternGroup(tile.LanternGroup, boardState);
    }

    // Lanterns of different assets with one number belong together.
    static bool AllLanternsInGroupIlluminated(int lanternGroup, BoardState boardState)
    {
        foreach (var tile in boardState.Tiles.Items)
            if (tile is Lantern_Tile { LanternActive: false } lantern && lantern.LanternGroup == lanternGroup) return false;
        return true;
    }

    static void DestroyLanternGroup(int lanternGroup, BoardState boardState)
    {
        foreach (var tile in boardState.Tiles.Items)
            if (tile is Lantern_Tile lantern && lantern.LanternGroup == lanternGroup) lantern.DestroyTile(boardState);
    }
}

/// <summary>Makes lanterns. A level gives each the number of its group, and says whether it is lit at first.</summary>
public class Lantern_TileFactory : Standard_TileFactory
{
    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile levelTile) =>
        new Lantern_Tile(TileArchetype, position, StartingHealth, Size, levelTile);
}
