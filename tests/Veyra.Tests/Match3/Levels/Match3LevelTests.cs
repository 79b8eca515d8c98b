using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class Match3LevelTests
{
    readonly TextBoard text = new();

    [Fact]
    public void A_new_level_has_a_known_fingerprint()
    {
        Assert.Equal(-138433013, new Match3Level().LayoutHash);
        Assert.NotEqual(-138433013, new Match3Level { UseAvailableColourAsInitialSpawn = false }.LayoutHash);
    }

    [Fact]
    public void Level_bounds_enclose_all_pieces_and_board_rows_are_flipped()
    {
        var level = new Match3Level
        {
            Cells = [new() { Position = new(2, 5, 1) }, new() { Position = new(4, 3, 1) }],
            Tiles = [new() { Position = new(-1, 4) }],
        };
        Assert.Equal((new Int3(-1, 3, 1), new Int3(5, 6, 2)), (level.Bounds.Min, level.Bounds.Max));
        Assert.Equal(new Int2(0, 1), level.LevelToBoardPos(new(-1, 4)));
        level.Walls = [new() { Position = new(0, 3) }];
        level.RecalculateBounds();
        Assert.Equal(0, level.Bounds.Min.Z);
        Assert.Equal(new Int2(int.MaxValue, int.MaxValue), new Match3Level().MinCellPosition());
    }

    [Fact]
    public void Level_properties_list_colours_by_descending_weight()
    {
        var level = new Match3Level { AvailableColourTiles = [new() { Colour = TileColour.Blue, AmountAvailable = 0.5f },
            new() { Colour = TileColour.Red, AmountAvailable = 2 }, new() { Colour = TileColour.Green, AmountAvailable = 0.5f }] };
        var properties = level.GetLevelProperties();
        Assert.Equal([TileColour.Red, TileColour.Blue, TileColour.Green], properties.SpawnTileColours.Select(colour => colour.Colour));
        Assert.Equal(0, properties.GetSpawnColourAmountAvailable(TileColour.Yellow));
    }

    [Fact]
    public async Task A_level_variation_gets_its_own_goals_conditions_and_pieces()
    {
        _ = GameContent.Folder;
        var library = SettingsAsset.Create<FactoryLibrary>();
        foreach (var colour in TileColourUtils.AllColours)
            library.standardColourTileFactories[colour] = new AssetReference($"settings/match3/gems/{colour}");
        var strong = TextBoard.Plain("Safe", health: 3);
        var goal = new CollectColourTiles_Goal { targetTiles = [new(TileColour.Red, 10)] };
        var section = new LevelSection();
        section.SetConditions(new CompleteGoal_Condition { Goal = goal });
        var level = new Match3Level
        {
            Name = "Source", TurnCount = 100, Difficulty = Match3Level.Match3LevelDifficulty.hard,
            Goals = [null, goal], Sections = [section],
            Tiles = [new() { Tile = text['r'] }, new() { Tile = strong }],
        };
        var variation = await level.GenerateLevelVariation(new RandomStream(7), true, false, 0.05f, 3, 1, library);

        var dealt = variation.AvailableColourTiles[0].Colour;
        var changed = Assert.IsType<CollectColourTiles_Goal>(variation.Goals[1]);
        Assert.Equal(dealt, changed.Targets[0].Colour);
        Assert.Same(changed, ((CompleteGoal_Condition)variation.Sections[0].ProgressionConditions[0]!).Goal);
        Assert.Equal(dealt, ((StandardColour_TileFactory)variation.Tiles[0].Tile!).Colour);
        Assert.Same(strong, variation.Tiles[1].Tile);
        Assert.InRange(variation.TurnCount, 96, 100);
        Assert.Equal(Match3Level.Match3LevelDifficulty.superHard, variation.Difficulty);
        Assert.Equal((TileColour.Red, 100, text['r']), (goal.Targets[0].Colour, level.TurnCount, level.Tiles[0].Tile));
        Assert.Equal([TileColour.Red, TileColour.Green, TileColour.Blue], level.AvailableColourTiles.Select(colour => colour.Colour));
    }
}
