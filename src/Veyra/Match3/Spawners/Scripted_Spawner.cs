using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Creates the listed tiles in order, then stops.</summary>
public class Scripted_Spawner : Spawner
{
    /// <summary>Whether all squares filled in the same tick get the same tile.</summary>
    [Authored] internal bool spawnMatchingOnSameTick;

    /// <summary>Null entries are skipped.</summary>
    [Authored] internal TileFactory?[] spawnList = [];

    /// <summary>The index of the next entry.</summary>
    int currentSpawnCount;

    uint lastSpawnTick;
    TileFactory? lastSpawn;

    public IReadOnlyList<TileFactory?> SpawnList => spawnList;

    public override int SettingsHash
    {
        get
        {
            int hash = base.SettingsHash * 31 + (spawnMatchingOnSameTick ? 1 : 0);
            foreach (var factory in spawnList)
                if (factory != null) hash = hash * 31 + TextHash.Of(factory.Name);
            return hash;
        }
    }

    public bool HasAvailableSpawn(BoardState boardState)
    {
        if (RepeatsLast(boardState)) return true;
        for (int i = currentSpawnCount; i < spawnList.Length; i++)
            if (spawnList[i] != null) return true;
        return false;
    }

    public TileFactory? GetNextSpawn(BoardState boardState)
    {
        if (RepeatsLast(boardState)) return lastSpawn;
        while (currentSpawnCount < spawnList.Length)
        {
            lastSpawn = spawnList[currentSpawnCount++];
            if (lastSpawn == null) continue;
            lastSpawnTick = boardState.TickCount;
            return lastSpawn;
        }
        return null;
    }

    public override void SerializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        base.SerializeBinary(stream, serializeData);
        stream.WriteBool(spawnMatchingOnSameTick);
        stream.WriteInt32(spawnList.Length);
        foreach (var factory in spawnList)
        {
            stream.WriteBool(factory != null);
            if (factory != null) serializeData.WriteReference(stream, factory);
        }
    }

    public override void DeserializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        base.DeserializeBinary(stream, serializeData);
        spawnMatchingOnSameTick = stream.ReadBool();
        spawnList = Match3Level.ReadRecords(stream, stream.ReadInt32(), 1, "tiles to spawn", () =>
            stream.ReadBool() ? serializeData.ReadAssetReference<TileFactory>(stream) : null);
    }

    bool RepeatsLast(BoardState boardState) => spawnMatchingOnSameTick && lastSpawn != null && boardState.TickCount == lastSpawnTick;
}

/// <summary>Spawns the tiles that its spawners list.</summary>
public class Scripted_SpawnerArchetype : SpawnerArchetype<Scripted_Spawner>
{
    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner asked,
        out ContributionType contribution)
    {
        if (asked is not Scripted_Spawner spawner)
            throw new ArgumentException($"Invalid spawner type, found {asked} expected {typeof(Scripted_Spawner)}");
        contribution = ContributionType.MoreThanNeeded;
        return [.. spawner.SpawnList.Where(factory => factory != null).Select(factory => new PossibleFactoryContainer(factory!))];
    }

    protected override void LevelStart(Scripted_Spawner spawner, BoardState boardState) { }

    protected override void BoardRest(Scripted_Spawner spawner, BoardState boardState) { }

    protected override bool CanSpawnTile(Scripted_Spawner spawner, Int2 position, BoardState boardState) =>
        spawner.HasAvailableSpawn(boardState);

    protected override Tile SpawnTile(Scripted_Spawner spawner, Int2 position, BoardState boardState)
    {
        var factory = spawner.GetNextSpawn(boardState)
            ?? throw new InvalidOperationException("Tile factory is null, must check spawner has available spawn for 'Scripted_Spawner'");
        var spawned = new Match3Level.LevelTile { CreationSource = Match3Level.CreationSource.Spawner };
        return factory.CreateTile(position, boardState, spawned);
    }
}
