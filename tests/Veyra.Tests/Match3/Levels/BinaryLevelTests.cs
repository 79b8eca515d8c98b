using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class BinaryLevelTests
{
    const string Smallest = "00000000 00 00 1400 01 00000100 00000000 FFFFFFFF 01 0000803F 00 00 00 00 0000 0000 0000 0000 0000";

    [Fact]
    public async Task A_binary_level_is_read_back_exactly_as_it_was_written()
    {
        var source = GameContent.Load<Match3Level>("levels/level_1");
        source = source.Clone();
        source.Goals = [null, .. source.Goals, new CollectTiles_Goal { targetTiles = [new(null, 3)] }];
        source.Walls = [new() { Position = new(1, 2), Horizontal = true }];
        source.PreventShufflePositions = [new(3, 3)];
        var section = new LevelSection(new(2, 0));
        section.SetConditions(new DropGravityCollectable_Condition { dropCount = 2 });
        source.Sections = [section, new LevelSection()];

        var level = new Match3Level();
        await level.LoadBinaryLevel(BinaryLevelWriter.Write(source));
        Assert.Equal(source.LayoutHash, level.LayoutHash);
        Assert.Equal((source.TurnCount, 3, 2), (level.TurnCount, level.Goals.Length, level.Sections.Length));
        Assert.Equal((source.Walls[0], new Int2(3, 3)), (level.Walls[0], level.PreventShufflePositions[0]));
        Assert.Equal(2, ((DropGravityCollectable_Condition)level.Sections[0].ProgressionConditions[0]!).dropCount);
        source.Sections = level.Sections = [];
        Assert.Equal(new BoardController(source, new HiddenBoardView(), 5).BoardState.LayoutHashCode,
            new BoardController(level, new HiddenBoardView(), 5).BoardState.LayoutHashCode);
        level.UnloadBinaryLoadedAssets();
    }

    [Fact]
    public async Task The_smallest_level_is_forty_bytes()
    {
        byte[] bytes = Convert.FromHexString(Smallest.Replace(" ", ""));
        Assert.Equal(40, bytes.Length);
        var level = new Match3Level();
        await level.LoadBinaryLevel(bytes);
        Assert.Equal((20, true, -1), (level.TurnCount, level.UseAvailableColourAsInitialSpawn, level.CustomSpawnsPerAutoMatch));
        Assert.Equal(TileColour.Red, Assert.Single(level.AvailableColourTiles).Colour);
    }

    [Theory]
    [InlineData(0, "01", "Invalid map version 1 expected 0")]
    [InlineData(4, "FF", "announces 255 texts")]
    [InlineData(30, "FFFF", "announces 65535 tiles")]
    [InlineData(38, "01", "announces 1 sections")]
    [InlineData(22, "0000C07F", "NaN is no weight")]
    [InlineData(22, "0000007F", "is no weight")]
    [InlineData(26, "07", "there is no colour 7")]
    public async Task Damaged_binary_level_data_is_rejected_with_an_explanation(int at, string bytes, string message)
    {
        byte[] data = Convert.FromHexString(Smallest.Replace(" ", ""));
        Convert.FromHexString(bytes.Replace(" ", "")).CopyTo(data, at);
        var error = await Assert.ThrowsAsync<InvalidDataException>(() => new Match3Level().LoadBinaryLevel(data));
        Assert.Contains(message, error.Message);
    }

    [Fact]
    public async Task A_cell_above_the_highest_layer_is_refused()
    {
        var level = GameContent.Load<Match3Level>("level_1").Clone();
        level.Cells = [.. level.Cells, level.Cells[0] with { Position = new(3, 3, 16) }];
        var error = await Assert.ThrowsAsync<InvalidDataException>(() => new Match3Level().LoadBinaryLevel(BinaryLevelWriter.Write(level)));
        Assert.Contains("lies above layer 15", error.Message);
    }

    /// <summary>Whatever is wrong with a file, it either loads as a level or is refused with a readable error.</summary>
    [Fact]
    public void Randomly_damaged_binary_levels_load_or_fail_with_a_clear_error()
    {
        byte[] sound = BinaryLevelWriter.Write(GameContent.Load<Match3Level>("level_1"));
        int refused = 0;
        Parallel.For(1, 3000, seed =>
        {
            var random = new RandomStream((uint)seed);
            byte[] data = [.. sound];
            for (int i = random.Index(3); i >= 0; i--) data[random.Index(data.Length)] = (byte)random.Index(256);
            if (random.Index(4) == 0) data = data[..random.Index(data.Length)];
            var level = new Match3Level();
            // Nothing takes time here: all content is available.
            var loading = level.LoadBinaryLevel(data);
            if (loading.IsCompletedSuccessfully) level.UnloadBinaryLoadedAssets();
            else
            {
                Interlocked.Increment(ref refused);
                Assert.True(loading.Exception!.InnerException is InvalidDataException or ContentException, $"{seed}: {loading.Exception}");
            }
        });
        Assert.InRange(refused, 1000, 2900);
    }

    [Theory]
    [InlineData("System.IO.FileInfo", "Unable to find goal type System.IO.FileInfo")]
    [InlineData("Veyra.Match3.Match3Level", "Unable to create goal of type Veyra.Match3.Match3Level")]
    public void Binary_levels_can_create_only_known_goal_types(string className, string message)
    {
        _ = GameContent.Folder;
        var stream = new MemoryStream();
        stream.WriteByte(0);
        Match3Level.BinarySerializeData.WriteString(stream, className);
        stream.Position = 0;
        Assert.Equal(message, Assert.Throws<InvalidDataException>(() => Goal.GenerateFromBinary(stream, new())).Message);
    }

    [Fact]
    public void Strings_that_no_longer_fit_the_string_table_are_written_in_full()
    {
        var tables = new Match3Level.BinarySerializeData();
        var stream = new MemoryStream();
        foreach (string text in new[] { "A", "B", "A" }) tables.WriteStringCache(stream, text);
        Assert.Equal([1, 2, 1], stream.ToArray());
        for (int i = 0; i < 253; i++) tables.WriteStringCache(stream, $"{i}");
        stream.SetLength(0);
        tables.WriteStringCache(stream, "C");
        Assert.Equal([0, 1, 0, (byte)'C'], stream.ToArray());
    }
}
