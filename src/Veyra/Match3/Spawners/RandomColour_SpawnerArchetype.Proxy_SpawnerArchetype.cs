using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

partial class RandomColour_SpawnerArchetype
{
    internal sealed class Proxy_SpawnerArchetype(Proxy_TileFactory tileFactory) : ISpawnerArchetype
    {
        public void OnLevelStart(ISpawner spawner, BoardState boardState) { }

        public void OnBoardRest(ISpawner spawner, BoardState boardState) { }

        public bool CanSpawn(ISpawner spawner, Int2 position, BoardState boardState) => true;

        public Tile Spawn(ISpawner spawner, Int2 position, BoardState boardState) => tileFactory.CreateTile(position, boardState);

        public IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner spawner, out ContributionType contribution) =>
            throw new NotImplementedException("A look-ahead spawner belongs to no level.");
    }
}
