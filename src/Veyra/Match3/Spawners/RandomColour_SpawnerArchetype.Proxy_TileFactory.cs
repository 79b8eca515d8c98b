namespace Veyra.Match3;

partial class RandomColour_SpawnerArchetype
{
    internal sealed class Proxy_TileFactory : ITileFactory
    {
        /// <summary>In the order in which they were made.</summary>
        public readonly List<ProxyTile> SpawnedTiles = [];

        public readonly ProxyTileArchetype TileArchetype = new();

        public Tile CreateTile(Int2 _position, BoardState _boardState)
        {
            var tile = new ProxyTile(TileArchetype, _position, _boardState.TickCount);
            SpawnedTiles.Add(tile);
            return tile;
        }
    }
}
