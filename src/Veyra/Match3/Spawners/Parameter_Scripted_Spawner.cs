using System.Text;
using static Veyra.Match3.Goal.GoalValidationWrapper;
using propertyConfig = Veyra.Match3.Parameter_Scripted_Spawner.TileFactoryWithProperties.propertyConfig;

namespace Veyra.Match3;

/// <summary>Creates the listed tiles with their placement values in order, once or in a loop.</summary>
public class Parameter_Scripted_Spawner : Spawner
{
    /// <inheritdoc cref="Scripted_Spawner.spawnMatchingOnSameTick"/>
    [Authored] internal bool spawnMatchingOnSameTick;

    /// <summary>Whether to start again at the end of the list.</summary>
    [Authored] internal bool spawnInfinite;

    [Authored] internal TileFactoryWithProperties factoryWithProperties = new();

    /// <summary>How many entries have been used so far.</summary>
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

    public bool HasAvailableSpawn(BoardState boardState) => RepeatsLast(boardState) || FindNext() >= 0;

    public propertyConfig? GetNextSpawn(BoardState boardState)
    {
        if (RepeatsLast(boardState)) return lastSpawn;
        int next = FindNext();
        if (next < 0) return null;
        currentSpawnCount = next + 1;
        lastSpawnTick = boardState.TickCount;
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

    /// <summary>The number of the next entry with a factory, which keeps counting from round to round; -1 if there is none.</summary>
    int FindNext()
    {
        int count = Entries.Length;
        // One round covers every entry.
        int end = spawnInfinite ? currentSpawnCount + count : count;
        for (int i = currentSpawnCount; i < end; i++)
            if (Entries[i % count].factory != null) return i;
        return -1;
    }

    bool RepeatsLast(BoardState boardState) => spawnMatchingOnSameTick && lastSpawn is not null && boardState.TickCount == lastSpawnTick;

    public override void SerializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        base.SerializeBinary(stream, serializeData);
        stream.WriteBool(spawnMatchingOnSameTick);
        stream.WriteBool(spawnInfinite);
        stream.WriteByteSafe(Entries.Length);
        foreach (var entry in Entries)
        {
            stream.WriteBool(entry.factory != null);
            if (entry.factory != null) serializeData.WriteReference(stream, entry.factory);
            string[] properties = entry.properties ?? [];
            stream.WriteByteSafe(properties.Length);
            foreach (string property in properties) serializeData.WriteStringCache(stream, property);
        }
    }

    public override void DeserializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        base.DeserializeBinary(stream, serializeData);
        spawnMatchingOnSameTick = stream.ReadBool();
        spawnInfinite = stream.ReadBool();
        factoryWithProperties = new()
        {
            propertyConfigurations = Match3Level.ReadRecords(stream, stream.ReadByte(), 2, "tiles to spawn", () => new propertyConfig
            {
                factory = stream.ReadBool() ? serializeData.ReadAssetReference<TileFactory>(stream) : null,
                properties = Match3Level.ReadRecords(stream, stream.ReadByte(), 1, "placement values",
                    () => serializeData.ReadStringCache(stream)),
            }),
        };
    }

    /// <summary>What a spawner creates, in order.</summary>
    public sealed class TileFactoryWithProperties
    {
        public propertyConfig[]? propertyConfigurations;

        /// <summary>One tile with its placement values. Skipped if it has no factory.</summary>
        public struct propertyConfig
        {
            public string[]? properties;
            public TileFactory? factory;
        }
    }
}

/// <summary>Spawns the tiles that its spawners list, with their placement values.</summary>
public class Parameter_Scripted_SpawnerArchetype : SpawnerArchetype<Parameter_Scripted_Spawner>
{
    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner asked,
        out ContributionType contribution)
    {
        if (asked is not Parameter_Scripted_Spawner spawner)
            throw new ArgumentException($"Invalid spawner type, found {asked} expected {typeof(Parameter_Scripted_Spawner)}");
        contribution = ContributionType.MoreThanNeeded;
        return [.. (spawner.FactoryWithProperties.propertyConfigurations ?? [])
            .Where(entry => entry.factory != null)
            .Select(entry => new PossibleFactoryContainer(entry.factory!, entry.properties))];
    }

    protected override void LevelStart(Parameter_Scripted_Spawner spawner, BoardState boardState) { }

    protected override void BoardRest(Parameter_Scripted_Spawner spawner, BoardState boardState) { }

    protected override bool CanSpawnTile(Parameter_Scripted_Spawner spawner, Int2 position, BoardState boardState) =>
        spawner.HasAvailableSpawn(boardState);

    protected override Tile SpawnTile(Parameter_Scripted_Spawner spawner, Int2 position, BoardState boardState)
    {
        if (spawner.GetNextSpawn(boardState) is not { factory: { } factory } entry)
            throw new InvalidOperationException(
                "Tile factory is null, must check spawner has available spawn for 'Parameter_Scripted_Spawner'");
        return factory.CreateTile(position, boardState, new Match3Level.LevelTile
        {
            Tile = factory,
            Parameters = string.Join('/', entry.properties ?? []),
            CreationSource = Match3Level.CreationSource.Spawner,
        });
    }
}
