using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

partial class RandomColour_SpawnerArchetype
{
    internal sealed class Proxy_SpawnerArchetype(Proxy_TileFactory tileFactory) : ISpawnerArchetype
    {
        public void OnLevelStart(ISpawner _spawner, BoardState _boardState) { }

        public void OnBoardRest(ISpawner _spawner, BoardState _boardState) { }

        public bool CanSpawn(ISpawner _spawner, Int2 _position, BoardState _boardState) => true;

        public Tile Spawn(ISpawner _spawner, Int2 _position, BoardState _boardState) => tileFactory.CreateTile(_position, _boardState);

        public IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level _level, Spawner _spawner, out ContributionType _contribution) =>
            throw new NotImplementedException("A look-ahead spawner belongs to no level.");
    }
}
