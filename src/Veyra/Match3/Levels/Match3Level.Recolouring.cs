namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>Gives each of the level's colours another one, with the same weight, wherever it occurs.</summary>
    void RandomizeAvailableColours(ref RandomStream state, List<Task> loads, FactoryLibrary? library)
    {
        var keys = new List<(TileColour Colour, int Key)>();
        foreach (var colour in Enum.GetValues<TileColour>())
            if (colour != TileColour.Wildcard) keys.Add((colour, (int)(state.Next() ^ 0x80000000)));
        TileColour[] dealt = [.. keys.OrderBy(entry => entry.Key).Select(entry => entry.Colour)];
        if (AvailableColourTiles.Length > dealt.Length) throw new InvalidOperationException($"{Name} has more colours than there are.");

        var map = new Dictionary<TileColour, TileColour>();
        for (int i = 0; i < AvailableColourTiles.Length; i++)
        {
            if (!map.TryAdd(AvailableColourTiles[i].Colour, dealt[i])) throw new InvalidOperationException($"{Name} lists the colour {AvailableColourTiles[i].Colour} twice.");
            AvailableColourTiles[i].Colour = dealt[i];
        }
        for (int i = 0; i < InitialSpawnColourTiles.Length; i++)
            if (map.TryGetValue(InitialSpawnColourTiles[i].Colour, out var colour)) InitialSpawnColourTiles[i].Colour = colour;
        for (int i = 0; i < Goals.Length; i++)
            if (Goals[i] is CollectColourTiles_Goal goal)
                Goals[i] = goal.MakeCopy(goal.Targets.Select(target => target with { Colour = map.GetValueOrDefault(target.Colour, target.Colour) }));
        foreach (var spawner in Spawners) spawner?.ConvertColours(map);
        for (int i = 0; i < Tiles.Length; i++)
            if (Tiles[i].Tile is { } factory && factory.ColourOfPiece is { } colour && map.TryGetValue(colour, out var other))
                loads.Add(SetFactory(i, factory.InColour(other, library ?? GetTileFactoryLibrary())));
    }

    /// <summary>Gives every placed gem one of the level's colours, with one draw for each.</summary>
    void RandomizeOnBoardColours(ref RandomStream state, List<Task> loads, FactoryLibrary? library)
    {
        for (int i = 0; i < Tiles.Length; i++)
        {
            if (Tiles[i].Tile is not StandardColour_TileFactory { Colour: not TileColour.Wildcard } factory) continue;
            var colour = AvailableColourTiles[state.Index(AvailableColourTiles.Length)].Colour;
            loads.Add(SetFactory(i, factory.InColour(colour, library ?? GetTileFactoryLibrary())));
        }
    }

    async Task SetFactory(int tile, Task<BaseFactory> load) => Tiles[tile].Tile = (TileFactory)await load;
}
