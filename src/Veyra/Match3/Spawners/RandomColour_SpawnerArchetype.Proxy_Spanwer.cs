namespace Veyra.Match3;

partial class RandomColour_SpawnerArchetype
{
    /// <summary>Stands in for the spawner on the board of its look-ahead.</summary>
    internal sealed class Proxy_Spanwer(Proxy_SpawnerArchetype spawnerArchetype) : ISpawner
    {
        public ISpawnerArchetype SpawnerArchetype => spawnerArchetype;

        public int Priority { get; set; }

        public BoardRegion EntryRegions { get; set; }

        public ISpawner Clone() => throw new NotImplementedException("The board of a look-ahead isn't copied.");
    }
}
