namespace Veyra.Match3;

partial class DrawnLevel
{
    /// <summary>Below whatever rank a level gives its own.</summary>
    const int RefillPriority = -100;

    void PlaceSpawners()
    {
        var placed = new List<Spawner?>();
        foreach (var spawner in Spawners)
        {
            if (spawner?.spawnerArchetype is not { } kind)
            {
                Report("A spawner has no kind: write its \"spawnerArchetype\".");
                continue;
            }
            if (spawner.GetType() != kind.GetSpawnerType()) Report($"The spawner of {kind.Name} is a {spawner.GetType().Name}: write \"class\": \"{kind.GetSpawnerType().Name}\".");
            if (spawner.ValidateSpawner() is { Length: > 0 } fault) Report($"The spawner of {kind.Name}: {fault}");
            spawner.EntryRegions = new BoardRegion(spawner.feeds.Length == 0 ? TopSquares() : [.. MarkedSquares(spawner.feeds)], Int2.Zero);
            if (spawner.EntryRegions.Points!.Length == 0) Report($"The spawner of {kind.Name} feeds no square: none of \"{spawner.feeds}\" stands in \"marks\".");
            placed.Add(spawner);
        }
        if (refills)
        {
            var refill = (Spawner)Activator.CreateInstance(letters.spawner.GetSpawnerType())!;
            refill.SpawnerArchetype = letters.spawner;
            refill.Priority = RefillPriority;
            refill.EntryRegions = new BoardRegion(TopSquares(), Int2.Zero);
            placed.Add(refill);
        }
        Spawners = [.. placed];
    }

    /// <summary>The highest square of each column.</summary>
    Int2[] TopSquares() =>
        [.. Enumerable.Range(0, Width).Select(x => new Int2(x, board.FindIndex(row => row[x] != NoSquare))).Where(square => square.Y >= 0)];
}
