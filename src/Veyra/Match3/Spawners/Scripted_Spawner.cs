using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Makes given tiles in their order, and then dries up.</summary>
public class Scripted_Spawner : Spawner
{
    /// <summary>All squares that are filled in one tick get the same tile.</summary>
    [Authored] internal bool spawnMatchingOnSameTick;

    /// <summary>Gaps are passed over.</summary>
    [Authored] internal TileFactory?[] spawnList = [];

    /// <summary>The next entry.</summary>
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

    public bool HasAvailableSpawn(BoardState _boardState)
    {
        if (RepeatsLast(_boardState)) return true;
        for (int i = currentSpawnCount; i < spawnList.Length; i++)
            if (spawnList[i] != null) return true;
        return false;
    }

    public TileFactory? GetNextSpawn(BoardState _boardState)
    {
        if (RepeatsLast(_boardState)) return lastSpawn;
        while (currentSpawnCount < spawnList.Length)
        {
            lastSpawn = spawnList[currentSpawnCount++];
            if (lastSpawn == null) continue;
            lastSpawnTick = _boardState.TickCount;
            return lastSpawn;
        }
        return null;
    }

    public override void SerializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.SerializeBinary(_stream, _serializeData);
        _stream.WriteBool(spawnMatchingOnSameTick);
        _stream.WriteInt32(spawnList.Length);
        foreach (var factory in spawnList)
        {
            _stream.WriteBool(factory != null);
            if (factory != null) _serializeData.WriteReference(_stream, factory);
        }
    }

    public override void DeserializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.DeserializeBinary(_stream, _serializeData);
        spawnMatchingOnSameTick = _stream.ReadBool();
        spawnList = Match3Level.ReadRecords(_stream, _stream.ReadInt32(), 1, "tiles to spawn", () =>
            _stream.ReadBool() ? _serializeData.ReadAssetReference<TileFactory>(_stream) : null);
    }

    bool RepeatsLast(BoardState boardState) => spawnMatchingOnSameTick && lastSpawn != null && boardState.TickCount == lastSpawnTick;
}

/// <summary>Brings a level the tiles that its spawners list.</summary>
public class Scripted_SpawnerArchetype : SpawnerArchetype<Scripted_Spawner>
{
    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level _level, Spawner _spawner,
        out ContributionType _contribution)
    {
        if (_spawner is not Scripted_Spawner spawner)
            throw new ArgumentException($"Invalid spawner type, found {_spawner} expected {typeof(Scripted_Spawner)}");
        _contribution = ContributionType.MoreThanNeeded;
        return [.. spawner.SpawnList.Where(factory => factory != null).Select(factory => new PossibleFactoryContainer(factory!))];
    }

    protected override void LevelStart(Scripted_Spawner _spawner, BoardState _boardState) { }

    protected override void BoardRest(Scripted_Spawner _spawner, BoardState _boardState) { }

    protected override bool CanSpawnTile(Scripted_Spawner _spawner, Int2 _position, BoardState _boardState) =>
        _spawner.HasAvailableSpawn(_boardState);

    protected override Tile SpawnTile(Scripted_Spawner _spawner, Int2 _position, BoardState _boardState)
    {
        var factory = _spawner.GetNextSpawn(_boardState)
            ?? throw new InvalidOperationException("Tile factory is null, must check spawner has available spawn for 'Scripted_Spawner'");
        var spawned = new Match3Level.LevelTile { CreationSource = Match3Level.CreationSource.Spawner };
        return factory.CreateTile(_position, _boardState, spawned);
    }
}
