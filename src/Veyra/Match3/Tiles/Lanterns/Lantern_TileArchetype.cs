namespace Veyra.Match3;

public class Lantern_TileArchetype : TileArchetype<Lantern_Tile>
{
    protected override void OnTileMatchedAdjacent(Lantern_Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState) =>
        IlluminateLantern(_tile, _boardState);

    protected override void OnTileDamaged(Lantern_Tile _tile, int _amount, BoardState _boardState)
    {
        _tile.ResetHealth();
        IlluminateLantern(_tile, _boardState);
    }

    static void IlluminateLantern(Lantern_Tile tile, BoardState boardState)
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
