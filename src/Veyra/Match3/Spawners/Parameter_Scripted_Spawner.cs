using System.Text;
using static Veyra.Match3.Goal.GoalValidationWrapper;
using propertyConfig = Veyra.Match3.Parameter_Scripted_Spawner.TileFactoryWithProperties.propertyConfig;

namespace Veyra.Match3;

/// <summary>Makes given tiles with their placement values in order, once or for ever.</summary>
public class Parameter_Scripted_Spawner : Spawner
{
    /// <inheritdoc cref="Scripted_Spawner.spawnMatchingOnSameTick"/>
    [Authored] internal bool spawnMatchingOnSameTick;

    /// <summary>Begins again when the list ends.</summary>
    [Authored] internal bool spawnInfinite;

    [Authored] internal TileFactoryWithProperties factoryWithProperties = new();

    /// <summary>Entries taken so far.</summary>
    int currentSpawnCount;

    uint lastSpawnTick;
    propertyConfig? lastSpawn;

    public TileFactoryWithProperties FactoryWithProperties => factoryWithProperties;

    public override int SettingsHash
    {
        get
        {
            int hash = (base.SettingsHash * 31 + (spawnMatchingOnSameTick ? 1 : 0)) * 31 + (spawnInfinite ? 1 : 0);
            if (factoryWithProperties.propertyConfigurations is not { } entries) return hash;
            hash = hash * 31 + entries.Length;
            foreach (var entry in entries)
            {
                if (entry.factory == null) continue;
                hash = hash * 31 + TextHash.Of(entry.factory.Name);
                foreach (string property in entry.properties ?? []) hash = hash * 31 + TextHash.Of(property);
            }
            return hash;
        }
    }

    propertyConfig[] Entries => factoryWithProperties.propertyConfigurations ?? [];

    public bool HasAvailableSpawn(BoardState _boardState) => RepeatsLast(_boardState) || FindNext() >= 0;

    public propertyConfig? GetNextSpawn(BoardState _boardState)
    {
        if (RepeatsLast(_boardState)) return lastSpawn;
        int next = FindNext();
        if (next < 0) return null;
        currentSpawnCount = next + 1;
        lastSpawnTick = _boardState.TickCount;
        lastSpawn = Entries[next % Entries.Length];
        return lastSpawn;
    }

    public override string? ValidateSpawner()
    {
        if (Entries.Length == 0) return "Missing property configurations for parameter scripted spawner!";
        var report = new StringBuilder();
        for (int i = 0; i < Entries.Length; i++)
        {
            var (factory, properties) = (Entries[i].factory, Entries[i].properties);
            if (factory == null) report.Append($"Factory is null on {this} index {i}\n");
            else if (factory.Parameters.Count > (properties?.Length ?? 0))
                report.Append($"Factory is missing parameters on {this} index {i}\n");
            else if (factory.Parameters.Count > 0) report.Append(factory.ValidateParameters(string.Join('/', properties!)));
        }
        return report.Length > 0 ? report.ToString() : null;
    }

    /// <summary>The next entry with a factory, counted on over all rounds; -1 when there is none.</summary>
    int FindNext()
    {
        int count = Entries.Length;
        // One round shows every entry.
        int end = spawnInfinite ? currentSpawnCount + count : count;
        for (int i = currentSpawnCount; i < end; i++)
            if (Entries[i % count].factory != null) return i;
        return -1;
    }

    bool RepeatsLast(BoardState boardState) => spawnMatchingOnSameTick && lastSpawn is not null && boardState.TickCount == lastSpawnTick;

    public override void SerializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.SerializeBinary(_stream, _serializeData);
        _stream.WriteBool(spawnMatchingOnSameTick);
        _stream.WriteBool(spawnInfinite);
        _stream.WriteByteSafe(Entries.Length);
        foreach (var entry in Entries)
        {
            _stream.WriteBool(entry.factory != null);
            if (entry.factory != null) _serializeData.WriteReference(_stream, entry.factory);
            string[] properties = entry.properties ?? [];
            _stream.WriteByteSafe(properties.Length);
            foreach (string property in properties) _serializeData.WriteStringCache(_stream, property);
        }
    }

    public override void DeserializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.DeserializeBinary(_stream, _serializeData);
        spawnMatchingOnSameTick = _stream.ReadBool();
        spawnInfinite = _stream.ReadBool();
        factoryWithProperties = new()
        {
            propertyConfigurations = Match3Level.ReadRecords(_stream, _stream.ReadByte(), 2, "tiles to spawn", () => new propertyConfig
            {
                factory = _stream.ReadBool() ? _serializeData.ReadAssetReference<TileFactory>(_stream) : null,
                properties = Match3Level.ReadRecords(_stream, _stream.ReadByte(), 1, "placement values",
                    () => _serializeData.ReadStringCache(_stream)),
            }),
        };
    }

    /// <summary>What a spawner makes, in order.</summary>
    public sealed class TileFactoryWithProperties
    {
        public propertyConfig[]? propertyConfigurations;

        /// <summary>One tile with its placement values. Without a factory it is passed over.</summary>
        public struct propertyConfig
        {
            public string[]? properties;
            public TileFactory? factory;
        }
    }
}

/// <summary>Brings a level the tiles that its spawners list, with the placement values that stand there.</summary>
public class Parameter_Scripted_SpawnerArchetype : SpawnerArchetype<Parameter_Scripted_Spawner>
{
    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level _level, Spawner _spawner,
        out ContributionType _contribution)
    {
        if (_spawner is not Parameter_Scripted_Spawner spawner)
            throw new ArgumentException($"Invalid spawner type, found {_spawner} expected {typeof(Parameter_Scripted_Spawner)}");
        _contribution = ContributionType.MoreThanNeeded;
        return [.. (spawner.FactoryWithProperties.propertyConfigurations ?? [])
            .Where(entry => entry.factory != null)
            .Select(entry => new PossibleFactoryContainer(entry.factory!, entry.properties))];
    }

    protected override void LevelStart(Parameter_Scripted_Spawner _spawner, BoardState _boardState) { }

    protected override void BoardRest(Parameter_Scripted_Spawner _spawner, BoardState _boardState) { }

    protected override bool CanSpawnTile(Parameter_Scripted_Spawner _spawner, Int2 _position, BoardState _boardState) =>
        _spawner.HasAvailableSpawn(_boardState);

    protected override Tile SpawnTile(Parameter_Scripted_Spawner _spawner, Int2 _position, BoardState _boardState)
    {
        if (_spawner.GetNextSpawn(_boardState) is not { factory: { } factory } entry)
            throw new InvalidOperationException(
                "Tile factory is null, must check spawner has available spawn for 'Parameter_Scripted_Spawner'");
        return factory.CreateTile(_position, _boardState, new Match3Level.LevelTile
        {
            Tile = factory,
            Parameters = string.Join('/', entry.properties ?? []),
            CreationSource = Match3Level.CreationSource.Spawner,
        });
    }
}
