namespace Veyra.Match3;

/// <summary>A kind of spawner that keeps its state in a record of its own class.</summary>
public abstract class SpawnerArchetype<SpawnerType> : BaseSpawnerArchetype where SpawnerType : Spawner
{
    public sealed override void OnLevelStart(ISpawner _spawner, BoardState _boardState) => LevelStart((SpawnerType)_spawner, _boardState);

    public sealed override void OnBoardRest(ISpawner _spawner, BoardState _boardState) => BoardRest((SpawnerType)_spawner, _boardState);

    public sealed override bool CanSpawn(ISpawner _spawner, Int2 _position, BoardState _boardState) => CanSpawnTile((SpawnerType)_spawner, _position, _boardState);

    public sealed override Tile Spawn(ISpawner _spawner, Int2 _position, BoardState _boardState) => SpawnTile((SpawnerType)_spawner, _position, _boardState);

    public override Type GetSpawnerType() => typeof(SpawnerType);

    protected abstract void LevelStart(SpawnerType _spawner, BoardState _boardState);

    protected abstract void BoardRest(SpawnerType _spawner, BoardState _boardState);

    protected abstract bool CanSpawnTile(SpawnerType _spawner, Int2 _position, BoardState _boardState);

    protected abstract Tile SpawnTile(SpawnerType _spawner, Int2 _position, BoardState _boardState);

    /// <summary>
    /// One draw among the level's colours by their weights; during the end-of-round bonus one among all seven. It comes from
    /// the board's spawner stream.
    /// </summary>
    protected static TileColour SelectRandomColour(BoardState _boardState)
    {
        if (_boardState.EORActive) return TileColourUtils.AllColours[_boardState.SpawnerRandom.Index(TileColourUtils.AllColours.Length)];

        var colours = _boardState.LevelProperties.AvailableTileColours;
        float sum = 0;
        for (int i = 0; i < colours.Count; i++) sum += colours[i].AmountAvailable;
        float target = sum * _boardState.SpawnerRandom.Real();
        float running = 0;
        for (int i = 0; i < colours.Count; i++)
        {
            running += colours[i].AmountAvailable;
            if (running > target) return colours[i].Colour;
        }
        return colours[0].Colour;
    }
}
