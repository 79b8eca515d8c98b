namespace Veyra.Match3;

/// <summary>A kind of spawner that keeps its state in a record of its own class.</summary>
public abstract class SpawnerArchetype<SpawnerType> : BaseSpawnerArchetype where SpawnerType : Spawner
{
    public sealed override void OnLevelStart(ISpawner spawner, BoardState boardState) => LevelStart((SpawnerType)spawner, boardState);

    public sealed override void OnBoardRest(ISpawner spawner, BoardState boardState) => BoardRest((SpawnerType)spawner, boardState);

    public sealed override bool CanSpawn(ISpawner spawner, Int2 position, BoardState boardState) => CanSpawnTile((SpawnerType)spawner, position, boardState);

    public sealed override Tile Spawn(ISpawner spawner, Int2 position, BoardState boardState) => SpawnTile((SpawnerType)spawner, position, boardState);

    public override Type GetSpawnerType() => typeof(SpawnerType);

    protected abstract void LevelStart(SpawnerType spawner, BoardState boardState);

    protected abstract void BoardRest(SpawnerType spawner, BoardState boardState);

    protected abstract bool CanSpawnTile(SpawnerType spawner, Int2 position, BoardState boardState);

    protected abstract Tile SpawnTile(SpawnerType spawner, Int2 position, BoardState boardState);

    /// <summary>
    /// One draw among the level's colours by their weights; during the end-of-round bonus one among all seven. It comes from
    /// the board's spawner stream.
    /// </summary>
    protected static TileColour SelectRandomColour(BoardState boardState)
    {
        if (boardState.EORActive) return TileColourUtils.AllColours[boardState.SpawnerRandom.Index(TileColourUtils.AllColours.Length)];

        var colours = boardState.LevelProperties.AvailableTileColours;
        float sum = 0;
        for (int i = 0; i < colours.Count; i++) sum += colours[i].AmountAvailable;
        float target = sum * boardState.SpawnerRandom.Real();
        float running = 0;
        for (int i = 0; i < colours.Count; i++)
        {
            running += colours[i].AmountAvailable;
            if (running > target) return colours[i].Colour;
        }
        return colours[0].Colour;
    }
}
