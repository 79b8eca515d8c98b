namespace Veyra.Match3;

/// <summary>What the letters of drawn levels mean, so that they mean the same in all of them.</summary>
public class LevelLetters : SettingsAsset
{
    /// <summary>The cell on every square that has no other on its lowest layer.</summary>
    public CellFactory ground = null!;

    /// <summary>What stands on squares for which no letter names a tile.</summary>
    public TileFactory filler = null!;

    /// <summary>Fills up every level from the top.</summary>
    public BaseSpawnerArchetype spawner = null!;

    /// <summary>The pieces that each letter puts on its square.</summary>
    public Dictionary<string, List<BaseFactory>> letters = [];

    /// <summary>For letters whose piece takes placement values: those values, with "/" between them.</summary>
    public Dictionary<string, string> values = [];
}
