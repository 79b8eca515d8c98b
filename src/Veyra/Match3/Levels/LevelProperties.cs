namespace Veyra.Match3;

/// <summary>What the rules ask of a level while it is played. All copies of a board share one.</summary>
public sealed class LevelProperties
{
    public LevelProperties(string levelName, IEnumerable<Match3Level.AvailableColour> availableTileColours,
        IEnumerable<Match3Level.AvailableColour> spawnTileColours, int customSpawnsPerAutoMatch, bool prioritiseGoals)
    {
        LevelName = levelName;
        ColourWeights = [.. availableTileColours.OrderByDescending(colour => colour.AmountAvailable)];
        SpawnTileColours = [.. spawnTileColours.OrderByDescending(colour => colour.AmountAvailable)];
        AvailableColours = AvailableTileColours.Select(colour => colour.Colour).ToHashSet();
        SpawnColours = SpawnTileColours.Select(colour => colour.Colour).ToHashSet();
        CustomSpawnsPerAutoMatch = customSpawnsPerAutoMatch;
        PrioritiseGoals = prioritiseGoals;
    }

    public string LevelName { get; }

    /// <summary>What spawners make, by weight, highest first.</summary>
    public IReadOnlyList<Match3Level.AvailableColour> AvailableTileColours => ColourWeights;

    /// <summary>The same for spawners, which ask for each new gem.</summary>
    internal readonly Match3Level.AvailableColour[] ColourWeights;

    /// <summary>What random gems of the first board can be, by weight, highest first.</summary>
    public IReadOnlyList<Match3Level.AvailableColour> SpawnTileColours { get; }

    public IReadOnlySet<TileColour> AvailableColours { get; }

    public IReadOnlySet<TileColour> SpawnColours { get; }

    /// <summary>Below 1 the server's setting applies.</summary>
    public int CustomSpawnsPerAutoMatch { get; }

    public bool PrioritiseGoals { get; }

    /// <summary>A spawn colour's weight; 0 for others.</summary>
    public float GetSpawnColourAmountAvailable(TileColour colour)
    {
        for (int i = 0; i < SpawnTileColours.Count; i++)
            if (SpawnTileColours[i].Colour == colour) return SpawnTileColours[i].AmountAvailable;
        return 0;
    }
}
