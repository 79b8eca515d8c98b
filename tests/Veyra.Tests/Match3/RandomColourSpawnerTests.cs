using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class RandomColourSpawnerTests
{
    readonly TextBoard text = new();

    [Fact]
    public void The_spawner_looks_ahead_for_a_colour_that_completes_a_line()
    {
        var kind = SettingsAsset.Create<RandomColour_SpawnerArchetype>();
        kind.tileFactories = [.. "rgbypuo".Select(letter => (StandardColour_TileFactory)text[letter])];
        var spawner =
            new RandomColour_Spawner { SpawnerArchetype = kind, EntryRegions = new([new(0, 0), new(1, 0), new(2, 0)], Int2.Zero) };
        var board = new BoardState(CellsOf(3, 3), new Grid<Tile?>(3, 3), new Grid<bool>(3, 3), new Grid<bool>(3, 3), [], [], [spawner], [],
            new LevelProperties("Test", Colours(), Colours(), 0, false), new HiddenBoardView(), 3);
        foreach (var (letter, x, y) in new[] { ('y', 0, 2), ('y', 1, 2), ('g', 0, 1), ('b', 1, 1), ('b', 0, 0), ('g', 1, 0) })
            text.Put(board, letter, x, y);
        board.Spawning.SpawningEnabled = false;
        board.Tick();
        board.Spawning.SpawningEnabled = true;
        // One ordinary spawn makes what the look-ahead needs.
        spawner = (RandomColour_Spawner)board.Spawners[0];
        kind.Spawn(spawner, new Int2(2, 0), board);
        uint state = board.Random.State;
        kind.LookAhead(spawner, board);
        Assert.Equal(state, board.Random.State);
        for (int tick = 0; tick < 12 && board.Tiles[2, 2] is not { State: TileState.AtRest or TileState.Matched }; tick++) board.Tick();
        Assert.Equal(TileColour.Yellow, ((StandardColour_Tile)board.Tiles[2, 2]!).Colour);
    }

    [Fact]
    public void Random_gem_colours_follow_their_weights()
    {
        var kind = SettingsAsset.Create<RandomColour_SpawnerArchetype>();
        kind.tileFactories = [.. "rgb".Select(letter => (StandardColour_TileFactory)text[letter])];
        var board = text.Build("...");
        var properties = new LevelProperties("Test", [new() { Colour = TileColour.Red, AmountAvailable = 3 },
            new() { Colour = TileColour.Green, AmountAvailable = 1 }, new() { Colour = TileColour.Blue }], [], 0, false);
        board = new BoardState(board.Cells, board.Tiles, board.HorizontalWalls, board.VerticalWalls, [], [], [], [], properties,
            new HiddenBoardView(), 3);
        var spawner = new RandomColour_Spawner { SpawnerArchetype = kind };
        var counts = Enumerable.Range(0, 1000).Select(_ => ((StandardColour_Tile)kind.Spawn(spawner, default, board)).Colour)
            .CountBy(colour => colour).ToDictionary();
        Assert.InRange(counts[TileColour.Red], 700, 800);
        Assert.False(counts.ContainsKey(TileColour.Blue));
    }

    static Match3Level.AvailableColour[] Colours() =>
        [.. TileColourUtils.AllColours.Select(colour => new Match3Level.AvailableColour { Colour = colour, AmountAvailable = 1 })];

    CellGrid CellsOf(int width, int height)
    {
        var cells = new CellGrid(width, height, 1);
        for (int x = 0; x < width; x++)
            for (int y = 0; y < height; y++)
                cells[x, y, 0] = text.Floor.CreateCell(new(x, y, 0), default);
        return cells;
    }
}
