namespace Veyra.Match3;

/// <summary>What the rules need to know about a level during play. All copies of a board share one instance.</summary>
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

    /// <summary>The colours that spawners create, highest weight first.</summary>
    public IReadOnlyList<Match3Level.AvailableColour> AvailableTileColours => ColourWeights;

    /// <summary>The same as an array, for spawners, which read it for each new gem.</summary>
    internal readonly Match3Level.AvailableColour[] ColourWeights;

    /// <summary>The colours of random gems on the initial board, highest weight first.</summary>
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
