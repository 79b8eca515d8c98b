using System.Text;
using propertyConfig = Veyra.Match3.Parameter_Scripted_Spawner.TileFactoryWithProperties.propertyConfig;

namespace Veyra.Match3;

/// <summary>Makes given tiles with their placement values in order, once or for ever.</summary>
public partial class Parameter_Scripted_Spawner : Spawner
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
            else if (factory.Parameters.Count > (properties?.Length ?? 0)) report.Append($"Factory is missing parameters on {this} index {i}\n");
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
}
