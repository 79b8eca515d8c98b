using Veyra.Core;

namespace Veyra.Match3;

/// <summary>Finds factories that a level doesn't name itself. They are loaded on first use, and released together.</summary>
public class FactoryLibrary : SettingsAsset
{
    [Authored] internal Dictionary<TileColour, AssetReference> standardColourTileFactories = [];
    [Authored] internal Dictionary<TileColour, AssetReference> mixingPotColourTileFactories = [];

    /// <summary>By their addresses.</summary>
    [Authored] internal Dictionary<string, AssetReference> factories = [];

    /// <summary>What this library has started to load, in that order.</summary>
    readonly List<AssetReference> loadedReferences = [];

    /// <summary>The gem of a colour.</summary>
    public Task<BaseFactory> GetColourTileFactory(TileColour colour) => GetFactory(standardColourTileFactories, colour);

    /// <summary>The mixing pot of a colour.</summary>
    public Task<BaseFactory> GetMixingPotColourTileFactory(TileColour colour) => GetFactory(mixingPotColourTileFactories, colour);

    public async Task<BaseFactory> GetFactoryFromRuntimeKey(string runtimeKey)
    {
        if (!factories.TryGetValue(runtimeKey, out var reference))
            throw new Exception($"Tile Factory {runtimeKey} could not be found in tile factory library!");
        if (!reference.IsKeyValid) throw new Exception($"Tile Factory {runtimeKey} has an invalid addressable");
        return await LoadFactory(reference);
    }

    /// <summary>Called at the end of a level.</summary>
    public void ReleaseLoadedTileFactories()
    {
        foreach (var reference in loadedReferences) reference.ReleaseAsset();
        loadedReferences.Clear();
    }

    async Task<BaseFactory> GetFactory(Dictionary<TileColour, AssetReference> library, TileColour colour)
    {
        if (!library.TryGetValue(colour, out var reference))
            throw new Exception($"Colour {colour} could not be found in colour tile factory library!");
        if (!reference.IsKeyValid) throw new Exception($"Colour {colour} has an invalid addressable");
        return await LoadFactory(reference);
    }

    Task<BaseFactory> LoadFactory(AssetReference reference)
    {
        if (!reference.HasLoadStarted) loadedReferences.Add(reference);
        return reference.LoadAssetAsync<BaseFactory>();
    }
}

/// <summary>The tiles that boosters put on a board. Where a booster has several, one is chosen at random each time.</summary>
public class BoosterTileLibrary : SettingsAsset
{
    [Authored] internal List<TileFactory?>? firecrackerTileFactory;
    [Authored] internal List<TileFactory?>? rocketTileFactories;
    [Authored] internal List<TileFactory?>? bombTileFactory;
    [Authored] internal List<TileFactory?>? rainbowTileFactory;

    public IReadOnlyList<TileFactory> GetBoosterTileFactory(BoosterType type)
    {
        var factories = type switch
        {
            BoosterType.Homing => firecrackerTileFactory,
            BoosterType.Rocket => rocketTileFactories,
            BoosterType.Bomb => bombTileFactory,
            BoosterType.Rainbow => rainbowTileFactory,
            _ => null,
        };
        if (factories is null) throw new InvalidOperationException($"No tile factory specified for booster type: {type}");
        if (factories.Exists(factory => factory == null))
            throw new InvalidOperationException($"Booster tile factory has null array entry for type: {type}");
        return factories!;
    }
}
