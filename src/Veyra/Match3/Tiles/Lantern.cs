namespace Veyra.Match3;

/// <summary>A lantern that disappears with its whole group once all of them are lit.</summary>
public sealed class Lantern_Tile : Tile
{
    public readonly int LanternGroup;

    /// <summary>Whether it is lit. It never goes out again.</summary>
    public bool LanternActive;

    public Lantern_Tile(ITileArchetype archetype, Int2 position, int health, Int2 size, Match3Level.LevelTile levelTile)
        : base(archetype, position, health, size, levelTile)
    {
        LanternGroup = GetParameter<int>(0);
        LanternActive = GetParameter<bool>(1);
    }

    public override int LayoutHash => base.LayoutHash * 31 + (LanternActive ? 1 : 0);
}

/// <summary>Lanterns: an adjacent match or a hit lights one. Once a whole group is lit, it is destroyed.</summary>
public class Lantern_TileArchetype : ReactingTileArchetype<Lantern_Tile>
{
    protected override void React(Lantern_Tile tile, BoardState boardState)
    {
        tile.LanternActive = true;
        if (AllLanternsInGroupIlluminated(tile.LanternGroup, boardState)) DestroyLanternGroup(tile.LanternGroup, boardState);
    }

    // Lanterns with the same number form one group, even if they come from different assets.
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

/// <summary>Creates lanterns. The level sets each one's group number, and whether it starts lit.</summary>
public class Lantern_TileFactory : Standard_TileFactory
{
    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile levelTile) =>
        new Lantern_Tile(TileArchetype, position, StartingHealth, Size, levelTile);
}
