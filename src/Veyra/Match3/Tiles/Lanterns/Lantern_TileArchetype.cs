namespace Veyra.Match3;

/// <summary>Lanterns: a match beside one or a hit lights it. When a whole group is lit, it goes.</summary>
public class Lantern_TileArchetype : ReactingTileArchetype<Lantern_Tile>
{
    protected override void React(Lantern_Tile _tile, BoardState _boardState)
    {
        _tile.LanternActive = true;
        if (AllLanternsInGroupIlluminated(_tile.LanternGroup, _boardState)) DestroyLanternGroup(_tile.LanternGroup, _boardState);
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
