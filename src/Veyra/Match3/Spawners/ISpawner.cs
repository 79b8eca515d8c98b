namespace Veyra.Match3;

/// <summary>One spawner as the board sees it: where it feeds the board, and its counters.</summary>
public interface ISpawner
{
    ISpawnerArchetype SpawnerArchetype { get; }

    /// <summary>Higher ones are asked first.</summary>
    int Priority { get; }

    /// <summary>The squares that it feeds.</summary>
    BoardRegion EntryRegions { get; }

    /// <summary>A spawner for a board of its own: advancing it leaves this one as it is.</summary>
    ISpawner Clone();
}
