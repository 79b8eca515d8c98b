namespace Veyra.Match3;

partial class RandomColour_SpawnerArchetype
{
    /// <summary>A gem of no colour yet, which remembers where and when it came.</summary>
    internal sealed class ProxyTile(ITileArchetype archetype, Int2 position, uint spawnTick) : Tile(archetype, position, 1, Int2.One, default)
    {
        public readonly Int2 SpawnPosition = position;
        public readonly uint SpawnTick = spawnTick;
    }
}
