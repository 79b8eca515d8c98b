using Veyra.Match3;

namespace Bench;

static class PlainLevel
{
    static readonly TileColour[] colours = [TileColour.Red, TileColour.Green, TileColour.Blue, TileColour.Yellow, TileColour.Purple];

    /// <summary>A square level of gems that enter at the top.</summary>
    public static Match3Level Create(int size)
    {
        var gems = SettingsAsset.Create<StandardColour_TileArchetype>("Gem");
        var factories = TileColourUtils.AllColours.ToDictionary(colour => colour, colour =>
        {
            var factory = SettingsAsset.Create<StandardColour_TileFactory>($"Gem{colour}");
            factory.TileArchetype = gems;
            factory.colour = colour;
            return factory;
        });
        var floor = SettingsAsset.Create<Standard_CellFactory>("Floor");
        floor.CellArchetype = SettingsAsset.Create<Standard_CellArchetype>("Floor");
        var anyGem = SettingsAsset.Create<RandomColour_TileFactory>("AnyGem");
        anyGem.TileArchetype = gems;
        anyGem.tileFactories = [.. colours.Select(colour => factories[colour])];
        var spawning = SettingsAsset.Create<GemSpawnerArchetype>("Gems");
        spawning.Factories = factories;

        var level = SettingsAsset.Create<Match3Level>("Plain");
        var squares = Enumerable.Range(0, size * size).Select(i => new Int2(i / size, i % size)).ToArray();
        level.InfiniteTurns = true;
        level.AvailableColourTiles =
            [.. colours.Select(colour => new Match3Level.AvailableColour { Colour = colour, AmountAvailable = 1 })];
        level.Cells = [.. squares.Select(square => new Match3Level.LevelCell { Position = new(square, 0), Cell = floor })];
        level.Tiles = [.. squares.Select(square => new Match3Level.LevelTile { Position = square, Tile = anyGem })];
        level.Spawners =
        [
            new Spawner
            {
                SpawnerArchetype = spawning,
                EntryRegions = new([.. Enumerable.Range(0, size).Select(x => new Int2(x, 0))], Int2.Zero),
            },
        ];
        return level;
    }
}
