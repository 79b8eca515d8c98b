using Veyra.Core;

namespace Veyra.Match3;

/// <summary>The tiles that boosters put on a board. Where a booster has several, one is chosen at random each time.</summary>
public class BoosterTileLibrary : SettingsAsset
{
    [Authored] internal List<TileFactory?>? firecrackerTileFactory;
    [Authored] internal List<TileFactory?>? rocketTileFactories;
    [Authored] internal List<TileFactory?>? bombTileFactory;
    [Authored] internal List<TileFactory?>? rainbowTileFactory;

    public IReadOnlyList<TileFactory> GetBoosterTileFactory(BoosterType _type)
    {
        var factories = _type switch
        {
            BoosterType.Homing => firecrackerTileFactory,
            BoosterType.Rocket => rocketTileFactories,
            BoosterType.Bomb => bombTileFactory,
            BoosterType.Rainbow => rainbowTileFactory,
            _ => null,
        };
        if (factories is null) throw new InvalidOperationException($"No tile factory specified for booster type: {_type}");
        if (factories.Exists(factory => factory == null)) throw new InvalidOperationException($"Booster tile factory has null array entry for type: {_type}");
        return factories!;
    }
}
