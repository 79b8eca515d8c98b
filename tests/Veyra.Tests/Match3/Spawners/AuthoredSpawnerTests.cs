using Veyra.Match3;
using static Veyra.Match3.Goal.GoalValidationWrapper;
using Entry = Veyra.Match3.Parameter_Scripted_Spawner.TileFactoryWithProperties.propertyConfig;

namespace Veyra.Tests.Match3;

/// <summary>Spawners whose output a level fixes in advance.</summary>
public class AuthoredSpawnerTests
{
    readonly TextBoard text = new();

    [Theory]
    [InlineData("r.g", false, false, "r g")]
    [InlineData("rg", true, false, "rr gg")]
    [InlineData("...", false, false, "")]
    [InlineData("r.g", false, true, "r g r g r")]
    [InlineData("rg", true, true, "rr gg rr gg rr")]
    [InlineData("..", false, true, "")]
    [InlineData("", false, true, "")]
    public void Scripted_spawners_deliver_their_pieces_in_order(string script, bool matching, bool endless, string expected)
    {
        var factories = script.Select(letter => letter == '.' ? null : text[letter]).ToArray();
        (ISpawner, ISpawnerArchetype)[] spawners =
        [
            (new Scripted_Spawner { spawnList = factories, spawnMatchingOnSameTick = matching },
                SettingsAsset.Create<Scripted_SpawnerArchetype>()),
            (new Parameter_Scripted_Spawner
            {
                factoryWithProperties =
                    new() { propertyConfigurations = [.. factories.Select(factory => new Entry { factory = factory })] },
                spawnMatchingOnSameTick = matching,
                spawnInfinite = endless,
            }, SettingsAsset.Create<Parameter_Scripted_SpawnerArchetype>()),
        ];
        foreach (var (spawner, kind) in spawners)
        {
            if (endless && spawner is Scripted_Spawner) continue;
            var board = text.Build("r");
            var made = new List<string>();
            for (int tick = 0; tick < 5; tick++, board.Tick())
            {
                string batch = "";
                for (int i = 0; i < (matching ? 2 : 1) && kind.CanSpawn(spawner, default, board); i++)
                    batch += LetterOf(kind.Spawn(spawner, default, board));
                if (batch.Length > 0) made.Add(batch);
            }
            Assert.Equal(expected, string.Join(' ', made));
            if (expected == "") Assert.Throws<InvalidOperationException>(() => kind.Spawn(spawner, default, board));
        }
    }

    [Fact]
    public void A_scripted_spawner_applies_and_validates_placement_parameters()
    {
        var bomb = TextBoard.Plain("Bomb");
        bomb.parameters =
        [
            new() { description = "colour", possibleValues = ["Blue", "Red"] },
            new() { description = "count", possibleValues = ["5", "3"] },
        ];
        var spawner = new Parameter_Scripted_Spawner { factoryWithProperties = new() { propertyConfigurations = [new() { factory = bomb,
            properties = ["Red", "3"] }] } };
        var tile = SettingsAsset.Create<Parameter_Scripted_SpawnerArchetype>().Spawn(spawner, default, text.Build("r"));
        Assert.Equal((TileColour.Red, 3, Match3Level.CreationSource.Spawner),
            (tile.GetParameter<TileColour>(0), tile.GetParameter<int>(1), tile.CreationSource));
        Assert.Null(spawner.ValidateSpawner());

        spawner.factoryWithProperties.propertyConfigurations =
            [new(), new() { factory = bomb }, new() { factory = bomb, properties = ["Red", "4"] }];
        Assert.Equal($"Factory is null on {spawner} index 0\nFactory is missing parameters on {spawner} index 1\n"
            + "Parameter 'count' has an invalid value: 4", spawner.ValidateSpawner());
        Assert.Equal("Missing property configurations for parameter scripted spawner!", new Parameter_Scripted_Spawner().ValidateSpawner());
    }

    [Fact]
    public void A_colour_limited_spawner_runs_out_and_uses_the_main_random_stream()
    {
        var kind = GameContent.Load<ColourLimited_SpawnerArchetype>("settings/match3/spawners/ColourLimited");
        var spawner = new ColourLimited_Spawner { spawnCount = 5, availableColours = [TileColour.Red, TileColour.Green] };
        var copy = spawner.Clone();
        copy.ConvertColours(new Dictionary<TileColour, TileColour> { [TileColour.Red] = TileColour.Blue });
        Assert.Equal([TileColour.Blue, TileColour.Green], ((ColourLimited_Spawner)copy).AvailableColours);

        var board = text.Build("r");
        var expected = board.Random;
        uint spawnerStream = board.SpawnerRandom.State;
        for (int i = 0; i < 5; i++)
        {
            Assert.True(kind.CanSpawn(spawner, default, board));
            Assert.Equal(spawner.AvailableColours[expected.Index(2)], ((StandardColour_Tile)kind.Spawn(spawner, default, board)).Colour);
        }
        Assert.False(kind.CanSpawn(spawner, default, board));
        Assert.Equal((expected.State, spawnerStream), (board.Random.State, board.SpawnerRandom.State));
        Assert.True(kind.CanSpawn(copy, default, board));
    }

    [Theory]
    [InlineData(12, 3, 2)]
    [InlineData(12, 1, 12)]
    [InlineData(12, 0, 0)]
    public void A_spawner_of_several_limited_colours_promises_half_the_share_of_each(int count, int colours, int each)
    {
        var kind = GameContent.Load<ColourLimited_SpawnerArchetype>("settings/match3/spawners/ColourLimited");
        var spawner = new ColourLimited_Spawner { spawnCount = count, availableColours = [.. TileColourUtils.AllColours.Take(colours)] };
        var factories = kind.GetPossibleFactories(new Match3Level(), spawner, out var contribution)!;
        Assert.Equal((ContributionType.MoreThanNeeded, each * colours), (contribution, factories.Count));
    }

    [Fact]
    public async Task Authored_spawners_are_kept_in_binary_levels()
    {
        var red = GameContent.Load<TileFactory>("settings/match3/gems/Red");
        var level = GameContent.Load<Match3Level>("level_1").Clone();
        level.Spawners =
        [
            new ColourLimited_Spawner { spawnCount = 7, availableColours = [TileColour.Pink] },
            new Scripted_Spawner { spawnMatchingOnSameTick = true, spawnList = [red, null] },
            new Parameter_Scripted_Spawner
            {
                spawnInfinite = true,
                factoryWithProperties = new() { propertyConfigurations = [new() { factory = red, properties = ["Red", "3"] }, new()] },
            },
        ];
        var read = new Match3Level();
        await read.LoadBinaryLevel(BinaryLevelWriter.Write(level));
        Assert.Equal(level.Spawners.Select(spawner => spawner!.SettingsHash), read.Spawners.Select(spawner => spawner!.SettingsHash));
        Assert.Equal([red, null], ((Scripted_Spawner)read.Spawners[1]!).SpawnList);
        read.UnloadBinaryLoadedAssets();
    }

    string LetterOf(Tile tile) => ((StandardColour_Tile)tile).Colour == TileColour.Red ? "r" : "g";
}
