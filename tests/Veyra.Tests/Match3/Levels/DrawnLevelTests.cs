using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class DrawnLevelTests
{
    readonly TextBoard text = new();
    readonly LevelLetters letters = SettingsAsset.Create<LevelLetters>("letters");

    public DrawnLevelTests()
    {
        _ = GameContent.Folder;
        letters.ground = text.Floor;
        letters.filler = text['g'];
        letters.spawner = SettingsAsset.Create<RandomColour_SpawnerArchetype>("Gems");
        letters.deliverer = SettingsAsset.Create<Scripted_SpawnerArchetype>("Scripted");
        var ice = TextBoard.PlainCell("Ice", kind => kind.collectGoalWhenDamaged = true, health: 2);
        ice.layer = 1;
        var cloud = TextBoard.PlainCell("Cloud");
        cloud.layer = 99;
        var bomb = TextBoard.Plain("Bomb");
        bomb.parameters = [new() { description = "count", possibleValues = ["3", "5"] }];
        // A tap is always a move, so small boards aren't shuffled.
        var box = SettingsAsset.Create<Tappable_TileFactory>("Box");
        box.TileArchetype = SettingsAsset.Create<Standard_TileArchetype>("Box");
        letters.letters = new()
        {
            ["*"] = [], ["r"] = [text['r']], ["i"] = [ice], ["B"] = [box],
            ["S"] = [TextBoard.Plain("Sofa", size: new Int2(2, 2))], ["T"] = [bomb], ["C"] = [cloud],
        };
    }

    [Fact]
    public void Pieces_walls_and_marks_appear_where_the_level_draws_them()
    {
        var level = Draw(level =>
        {
            level.board = ["#r*", "..*", "S.B"];
            level.layers = [["...", "..i", "..."]];
            level.walls = ["...", "|_.", "..."];
            level.marks = ["...", "...", "X!."];
            level.goals = new() { ["i"] = "all", ["r"] = "7", ["B"] = "1" };
            level.Spawners = [new Spawner { feeds = "X", spawnerArchetype = SettingsAsset.Create<Standard_SpawnerArchetype>("Boxes") }];
            ((Standard_SpawnerArchetype)level.Spawners[0]!.SpawnerArchetype).tileFactory = letters.letters["B"][0] as TileFactory;
        });
        var board = new BoardController(level, new HiddenBoardView(), 1, 0, false).BoardState;
        Assert.Equal(["# Red Green", "Sofa Sofa Green", "Sofa Sofa Box"], Enumerable.Range(0, 3).Select(y =>
            string.Join(' ', Enumerable.Range(0, 3).Select(x => NameAt(board, x, y)))));
        Assert.Equal("Ice", board.Cells[2, 1, 1]!.CellArchetype.Name);
        Assert.True(board.VerticalWalls[0, 1] && board.HorizontalWalls[1, 1]);
        Assert.Equal([new Int2(1, 2)], board.Moves.PreventShufflePositions);
        Assert.Equal(["(0, 2)", "(0, 1), (1, 0), (2, 0)"], board.Spawners.Select(spawner => spawner.EntryRegions.ToString()));
        Assert.Equal(["Ice: x2", "Red: x7", "Box: x1"], board.Goals.SelectMany(goal => goal.GetTargetNames()));
    }

    [Fact]
    public void A_level_enters_its_next_section_when_the_goals_of_the_current_one_are_met()
    {
        var level = Draw(level =>
        {
            level.board = [.. Enumerable.Repeat("r", 20)];
            level.sections = [new() { goals = new() { ["r"] = "2" } }, new() { row = 10, goals = new() { ["r"] = "5" } }];
        });
        var controller = new BoardController(level, new HiddenBoardView(), 1, 0, false);
        Assert.Equal([new Int2(-1, -1), new Int2(-1, 9)], controller.BoardState.LevelSections.Select(section => section.Position));
        Assert.Equal([true, false], controller.Goals.Select(goal => goal.Enabled));
        controller.Goals[0].InstantlyCompleteGoal();
        controller.UpdateBoard();
        Assert.True(controller.BoardState.IsLastSection);
        Assert.Equal([false, true], controller.Goals.Select(goal => goal.Enabled));
    }

    [Fact]
    public void Scripted_deliveries_arrive_in_order_and_before_other_spawns()
    {
        DrawnLevel Deliver(string pieces, int times) => Draw(level =>
        {
            level.board = ["rB"];
            level.goals = new() { ["B"] = "all" };
            level.Spawners = [new RandomColour_Spawner { spawnerArchetype = letters.spawner }];
            level.deliveries = [new() { pieces = pieces, times = times }];
        });
        var board = new BoardController(Deliver("*B", 2), new HiddenBoardView(), 1, 0, false).BoardState;
        Assert.Equal([text['g'], letters.letters["B"][0], text['g'], letters.letters["B"][0]],
            Assert.IsType<Scripted_Spawner>(board.Spawners[0]).SpawnList);
        Assert.Equal(["Box: x3"], board.Goals.SelectMany(goal => goal.GetTargetNames()));
        Assert.Contains("\"i\" can't be delivered", Assert.Throws<ContentException>(() => Deliver("*i", 1)).Message);
        Assert.Contains("\"times\" from 1 to", Assert.Throws<ContentException>(() => Deliver("*B", int.MaxValue)).Message);
    }

    [Theory]
    [InlineData("rr/r", "Row 2 of board, \"r\", has 1 letters, and the first row of the board 2.")]
    [InlineData("r#/r#", "The board has an empty margin")]
    [InlineData("rx/rr", "The letter \"x\" at row 1, column 2 has no meaning")]
    [InlineData("rr/Sr", "is on a square that Sofa covers")]
    [InlineData("rT/rr", "Bomb at row 1, column 2: Missing parameters!")]
    [InlineData("rC/rr", "Cloud is on layer 99")]
    public void A_mistake_in_a_drawn_level_is_reported_with_its_position(string rows, string message) =>
        Assert.Contains(message, Assert.Throws<ContentException>(() => Draw(level =>
        {
            level.board = [.. rows.Split('/')];
            level.goals = new() { ["r"] = "7" };
        })).Message);

    [Theory]
    [InlineData(float.NaN)]
    [InlineData(1e30f)]
    [InlineData(-1)]
    public void An_invalid_colour_weight_in_a_level_is_rejected(float weight) =>
        Assert.Contains("Red has the weight", Assert.Throws<ContentException>(() => Draw(level =>
        {
            level.board = ["rr", "rr"];
            level.colours = new() { [TileColour.Red] = weight };
        })).Message);

    DrawnLevel Draw(Action<DrawnLevel> write)
    {
        var source = new DrawnLevel { letters = letters };
        write(source);
        return (DrawnLevel)source.Copy();
    }

    static string NameAt(BoardState board, int x, int y) => board.Tiles[x, y] switch
    {
        StandardColour_Tile gem => gem.Colour.ToString(),
        { } tile => tile.TileArchetype.Name,
        null => board.Cells[x, y, 0] is null ? "#" : ".",
    };
}
