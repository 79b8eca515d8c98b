using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>
/// Makes gems in the level's colours by weight, and avoids the colours of neighbours. All random numbers come from the board's main
/// stream.
/// </summary>
public class RandomColour_TileFactory : TileFactory
{
    [Authored] internal List<StandardColour_TileFactory?>? tileFactories;

    public IReadOnlyList<StandardColour_TileFactory?>? TileFactories => tileFactories;

    public override int StartingHealth => 1;

    /// <summary>The colours of the gems on the four neighbouring squares, in the order of <see cref="Direction"/>.</summary>
    public static TileColour?[] GetNeighbouringColours(Int2 position, BoardState boardState)
    {
        var colours = new TileColour?[DirectionUtils.Directions.Length];
        for (int i = 0; i < colours.Length; i++)
        {
            var neighbour = DirectionUtils.AddDirection(position, DirectionUtils.Directions[i]);
            if (!boardState.Tiles.Contains(neighbour)) continue;
            if (boardState.Tiles[neighbour] is StandardColour_Tile gem) colours[i] = gem.Colour;
        }
        return colours;
    }

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile entry)
    {
        if (tileFactories == null) throw new InvalidOperationException("Tile factories are null");
        var neighbours = GetNeighbouringColours(position, boardState);
        var shuffled = tileFactories.Where(factory => factory != null).Select(factory => factory!).ToList();
        shuffled.Shuffle(ref boardState.Random);

        var properties = boardState.LevelProperties;
        var candidates =
            shuffled.FindAll(factory => properties.SpawnColours.Contains(factory.Colour) && !neighbours.Contains(factory.Colour));
        var chosen = candidates.Count switch
        {
            0 => shuffled.Find(factory => properties.SpawnColours.Contains(factory.Colour))
                ?? throw new InvalidOperationException("Could not find any tile factory that has an available colour for this level"),
            1 => candidates[0],
            _ => DrawByWeight(candidates, properties, boardState),
        };
        return chosen.CreateTile(position, boardState, entry);
    }

    static StandardColour_TileFactory DrawByWeight(List<StandardColour_TileFactory> candidates, LevelProperties properties,
        BoardState boardState)
    {
        float sum = 0;
        foreach (var factory in candidates) sum += properties.GetSpawnColourAmountAvailable(factory.Colour);
        float target = boardState.Random.Real() * sum;

        float running = 0;
        var byWeight = HeaviestFirst(candidates, factory => properties.GetSpawnColourAmountAvailable(factory.Colour));
        foreach (var factory in byWeight)
        {
            running += properties.GetSpawnColourAmountAvailable(factory.Colour);
            if (target < running) return factory;
        }
        return byWeight[^1];
    }

    /// <summary>
    /// Equal items keep their order, except that three items are sorted by pairwise swaps: the board that a seed gives depends on
    /// it.
    /// </summary>
    internal static List<T> HeaviestFirst<T>(List<T> items, Func<T, float> weightOf)
    {
        if (items.Count != 3) return [.. items.OrderByDescending(weightOf)];
        List<T> sorted = [.. items];
        foreach (var (first, second) in (ReadOnlySpan<(int, int)>)[(0, 1), (0, 2), (1, 2)])
            if (weightOf(sorted[first]) < weightOf(sorted[second])) (sorted[first], sorted[second]) = (sorted[second], sorted[first]);
        return sorted;
    }
}

/// <summary>Picks one of its factories for each tile, using the platform's random source and not the board's seed.</summary>
public class Random_TileFactory : TileFactory
{
    [Authored] internal List<TileFactory?>? tileFactories;

    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile entry)
    {
        if (tileFactories == null) throw new InvalidOperationException("Tile factories are null");
        if (tileFactories.Count == 0) throw new InvalidOperationException($"{this} has no tile factories to choose from.");
        var factory = tileFactories[Chance.Range(0, tileFactories.Count)].OrNull();
        return (factory ?? throw new InvalidOperationException("Tile factories has a null entry")).CreateTile(position, boardState, entry);
    }
}
