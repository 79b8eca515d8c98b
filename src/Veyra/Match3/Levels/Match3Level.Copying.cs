namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>The facts of the level that a board keeps while it is played.</summary>
    public LevelProperties GetLevelProperties() =>
        new(Name, AvailableColourTiles, UseAvailableColourAsInitialSpawn ? AvailableColourTiles : InitialSpawnColourTiles, CustomSpawnsPerAutoMatch, PrioritiseGoals);

    /// <summary>A level that shares everything with this one but its spawners, which keep state while a board is played.</summary>
    public Match3Level Clone()
    {
        var copy = new Match3Level { Name = Name };
        copy.CopyFrom(this);
        copy.Spawners = Array.ConvertAll(Spawners ?? [], spawner => spawner?.Clone());
        return copy;
    }

    private protected void CopyFrom(Match3Level source)
    {
        bounds = source.bounds;
        TurnCount = source.TurnCount;
        Difficulty = source.Difficulty;
        InfiniteTurns = source.InfiniteTurns;
        PreventLosingAllLives = source.PreventLosingAllLives;
        CustomSpawnsPerAutoMatch = source.CustomSpawnsPerAutoMatch;
        FixedSeed = source.FixedSeed;
        AvailableColourTiles = source.AvailableColourTiles;
        UseAvailableColourAsInitialSpawn = source.UseAvailableColourAsInitialSpawn;
        InitialSpawnColourTiles = source.InitialSpawnColourTiles;
        Goals = source.Goals;
        PrioritiseGoals = source.PrioritiseGoals;
        Cells = source.Cells;
        Tiles = source.Tiles;
        Walls = source.Walls;
        PreventShufflePositions = source.PreventShufflePositions;
        Spawners = source.Spawners;
        Sections = source.Sections;
    }
}
