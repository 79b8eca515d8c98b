using Veyra.Match3;

namespace Veyra.Tests.Match3;

/// <summary>What happens to each kind of cell, and to the gem that it holds or hides.</summary>
public class CellKindTests
{
    readonly TextBoard text = new TextBoard().WithGameCells().With('O', TextBoard.Plain("Obstacle", kind =>
    {
        kind.canFall = false;
        kind.tags.Add(TileTag.Obstacle);
    }));

    [Theory]
    [InlineData("ice breaks in a match of its gem, which stays", "rrr", ".i.", "...", ".r.", ". . .")]
    [InlineData("thick ice takes two", "rrr", ".I.", "...", ".r.", ". I .")]
    [InlineData("ice falls with its gem", "r/./.", "i/./.", "././.", "././r", "././I")]
    [InlineData("ice falls in a column", "r/g/.", "i/i/.", "././.", "./r/g", "./I/I")]
    [InlineData("without a tile no ice and no lock", "...", ".i.", "k.f", "...", ". . .")]
    [InlineData("a locked gem doesn't fall", "r/./.", "././.", "k/./.", "r/./.", "L1/./.")]
    [InlineData("a match opens a lock, and its gem falls", "rrr/g.b", ".../...", ".k./...", ".../grb", ". . ./. . .")]
    [InlineData("a double lock takes two", "rrr/g.b", ".../...", ".m./...", ".r./g.b", ". L1 ./. . .")]
    [InlineData("police tape keeps its gem from matching", ".r./r.r", ".../...", ".../.t.", ".../rrr", ". . ./. T1 .")]
    [InlineData("a match beside police tape tears it", ".g./rrr", ".../...", ".t./...", ".../.g.", ". . ./. . .")]
    [InlineData("fog keeps its gem from matching", "rrr", "...", ".f.", "rrr", ". F .")]
    [InlineData("a match beside fog clears it", ".g./rrr", ".../...", ".f./...", ".../.g.", ". F ./. . .")]
    [InlineData("matches wear carpets away", "rrrg", "dccd", "....", "...g", "C1 . . C2")]
    [InlineData("a lock keeps its carpet", "rrr", "ccc", ".k.", ".r.", ". C1 .")]
    [InlineData("a match that touches rolled carpet carpets it all", "rrrg", ".s..", "....", "...g", "S S S .")]
    [InlineData("what is hidden shows when its last carpet goes", "rrr/ggb", "cc./dd.",
        ".../X..", ".../ggb", "H2x2 H2x2 ./C2H2x2 C2H2x2 .")]
    [InlineData("and only then", "rrr/bbg/rrr", "ccc/.../...", ".../X../...", ".../.../bbg", ". . ./. . ./. . .")]
    public void Each_kind_of_cell_reacts_correctly_to_matches_and_falling_gems(
        string what, string rows, string lower, string upper, string tiles, string cells)
    {
        var board = text.Build(rows, [lower, upper]);
        PlaceLargeCells(board);
        board.TickUntilRest(false, 60);
        Assert.True(board.AtRest, what);
        Assert.Equal((tiles, cells), (text.Write(board).Replace('\n', '/'), GameCells.Codes(board)));
    }

    [Theory]
    [InlineData('i', 'r', 1, ".", true)]
    [InlineData('I', 'r', 1, "I", true)]
    [InlineData('k', 'r', 1, ".", true)]
    [InlineData('m', 'r', 1, "L1", true)]
    [InlineData('t', 'r', 1, ".", true)]
    [InlineData('f', 'r', 3, "F", false)]
    [InlineData('d', 'r', 1, "C1", false)]
    [InlineData('d', 'O', 1, "C2", false)]
    [InlineData('s', 'r', 2, "S", false)]
    [InlineData('x', 'r', 2, "H1x1", false)]
    [InlineData('>', 'r', 1, "V", false)]
    public void Each_kind_of_cell_takes_its_hits_and_shields_or_loses_its_tile(
        char cell, char tile, int hits, string left, bool tileSurvives)
    {
        var board = text.Build($"{tile}", [$"{cell}"]);
        board.Tick();
        for (int hit = 0; hit < hits; hit++) board.Damage(Int2.Zero, 1);
        board.TickUntilRest(false, 60);
        Assert.Equal((left, tileSurvives), (GameCells.Codes(board), board.Tiles[0, 0] is not null));
        // Whatever held the tile has released it.
        if (tileSurvives && left == ".")
            Assert.True(board.Tiles[0, 0] is { CanSwap: true, Invincible: false, GoalCollectable: true, CanMatch: true });
    }

    [Theory]
    [InlineData("ice", 'I', "rrrg", ".I..", "....", 1)]
    [InlineData("locks", 'm', "rrrr", ".mkk", "....", 4)]
    [InlineData("carpets", 'd', "rrrg", "cdcd", "....", 3)]
    [InlineData("a shielded carpet for nothing", 'd', "rrrg", "ccc.", "kkk.", 0)]
    [InlineData("new carpet for each piece", 's', ".r./r.r", ".../s..", ".../...", 2)]
    [InlineData("what was hidden once", 'x', "rrrg", "ccc.", "x...", 1)]
    public void Each_kind_of_cell_counts_correctly_towards_its_goal(
        string what, char kind, string rows, string lower, string upper, int counted)
    {
        var goal = new CollectCells_Goal { targetCells = [new(GameCells.Of(kind).cellArchetype, 10)] };
        var board = text.Build(rows, [lower, upper], [goal]);
        goal.OnLevelStart(board);
        board.CellDamaged += goal.OnCellDamaged;
        board.CellDestroyed += goal.OnCellDestroyed;
        // Opened locks match again at once, and would leave the carpets bare.
        if (kind == 'd') board.Tick();
        else board.TickUntilRest(false, 60);
        Assert.True(10 - counted == goal.GoalPiecesRemaining, $"{what}: {10 - goal.GoalPiecesRemaining}");
    }

    [Theory]
    [InlineData('i')]
    [InlineData('k')]
    [InlineData('t')]
    [InlineData('f')]
    public void A_cell_on_a_copied_board_holds_the_tile_of_the_copy(char cell)
    {
        var board = text.Build("r", [$"{cell}"]);
        board.Tick();
        int before = board.LayoutHashCode;
        var copy = board.Clone();
        var held = copy.Cells[0, 0, 1] switch
        {
            Ice_Cell ice => ice.FrozenTile,
            Lock_Cell holder => holder.LockedTile,
            BrainFog_Cell fog => fog.LockedTile,
            _ => null,
        };
        Assert.Same(copy.Tiles[0, 0], held);
        copy.Damage(Int2.Zero, 1);
        copy.TickUntilRest(false, 60);
        Assert.False(copy.Tiles[0, 0]!.Invincible);
        Assert.Equal(before, board.LayoutHashCode);
    }

    [Fact]
    public void Fog_comes_back_after_four_moves()
    {
        var board = text.Build("r", ["f"]);
        board.RestAfterMove();
        board.Damage(Int2.Zero, 1);
        var fog = (BrainFog_Cell)board.Cells[0, 0, 1]!;
        for (int move = 1; move <= 3; move++) board.RestAfterMove();
        // A hit restarts the count.
        board.Cells[0, 0, 1]!.Damage(1, board);
        for (int move = 1; move <= 3; move++) board.RestAfterMove();
        Assert.Equal((false, 3), (fog.FogActive, fog.ClearedCounter));
        board.RestAfterMove();
        Assert.True(fog.FogActive && board.Tiles[0, 0] is { Frozen: true, CanMatch: false });
    }

    [Fact]
    public void Fog_shields_what_lies_below_it_from_bombs()
    {
        var board = text.Build("r", ["d", "f", "d"]);
        board.Tick();
        board.Damage(Int2.Zero, 1);
        Assert.Equal("C2FC1", GameCells.Codes(board));
    }

    [Fact]
    public void A_lock_releases_a_replaced_tile_and_holds_the_new_one()
    {
        var board = text.Build("r", ["k"]);
        board.Tick();
        var first = board.Tiles[0, 0]!;
        text.Put(board, 'g', 0, 0);
        board.Tick();
        Assert.Equal((false, true), (first.Frozen, board.Tiles[0, 0]!.Frozen));
    }

    [Fact]
    public void Police_tape_releases_a_tile_that_falls_through_it()
    {
        var board = text.Build("r/./.", ["././.", "./t/."]);
        board.TickUntilRest(false, 60);
        Assert.True(board.Tiles[0, 2] is { CanMatch: true, Invincible: false, GoalCollectable: true });
    }

    [Fact]
    public void Ice_that_has_lost_its_gem_moves_aside_for_ice_that_falls_onto_it()
    {
        var board = text.Build("r/./g", ["i/./i"]);
        board.Tick();
        board.Tiles[0, 2] = null;
        board.TickUntilRest(false, 60);
        Assert.Equal(("././r", "./I/I"), (text.Write(board).Replace('\n', '/'), GameCells.Codes(board)));
        Assert.Same(board.Tiles[0, 2], ((Ice_Cell)board.Cells[0, 2, 1]!).FrozenTile);
    }

    [Fact]
    public void A_hidden_bonus_turns_gems_that_no_goal_needs_into_bombs()
    {
        var kind = SettingsAsset.Create<HiddenBonus_CellArchetype>("Bonus");
        var bomb = TextBoard.Plain("Bomb", health: 2);
        kind.spawnBombs = [bomb, text['O']];
        kind.allowTiles = false;
        var factory = SettingsAsset.Create<Standard_CellFactory>("Bonus");
        (factory.CellArchetype, factory.size) = (kind, new Int2(2, 2));
        var goal = new CollectColourTiles_Goal { targetTiles = [new(TileColour.Red, 5)] };
        var board = text.With('+', factory).With('!', bomb).Build("Ob/rg", ["../+."], [goal]);
        goal.OnLevelStart(board);
        PlaceLargeCells(board);
        board.Tick();
        // A goal needs red, and the obstacle isn't a gem, so two squares remain, with one draw each.
        var expected = board.Random;
        string[] drawn = [.. Enumerable.Range(0, 2).Select(_ => kind.spawnBombs[expected.Index(2)].Name)];
        board.RestAfterMove();
        Assert.Equal(expected, board.Random);
        Assert.Equal(drawn.Select(name => name == "Bomb" ? "Bomb" : null),
            new[] { board.Tiles[1, 1], board.Tiles[1, 0] }.Select(tile => tile?.TileArchetype.Name));
        Assert.Equal(("r", "O"), (text.Write(board)[3..4], text.Write(board)[..1]));
    }

    [Theory]
    [InlineData("cdc", 'd', 4)]
    [InlineData("cdx", 'd', 0)]
    [InlineData("cdx", 'x', 1)]
    [InlineData("s..s", 's', 2)]
    [InlineData("miI", 'I', 3)]
    public void A_level_knows_how_much_it_can_supply_for_each_cell_goal(string cells, char kind, int count)
    {
        var level = new Match3Level
        {
            Cells = [.. cells.SelectMany((letter, x) => new[] { '.', letter }.Distinct().Select((piece, layer) => new Match3Level.LevelCell
            {
                Position = new Int3(x, 0, layer),
                Cell = piece == '.' ? GameContent.Load<CellFactory>("settings/match3/ground/Square") : GameCells.Of(piece),
            }))],
        };
        var targets = level.GetPotentialGoals().TryGetValue(typeof(CollectCells_Goal), out var found)
            ? ((CollectCells_Goal)found.goal).targetCells
            : [];
        Assert.Equal(count,
            targets.Where(target => target.CellArchetype == GameCells.Of(kind).cellArchetype).Sum(target => target.RequiredCount));
    }

    [Fact]
    public void The_goal_distance_of_a_hidden_piece_counts_the_carpets_covering_it()
    {
        var board = text.Build("gb/br", ["dc/..", "../X."]);
        PlaceLargeCells(board);
        board.Tick();
        var hidden = board.Cells[0, 1, 2]!;
        Assert.Equal(3, hidden.CellArchetype.GetGoalDistance(hidden, board));
        Assert.Equal([new GoalDestroyInfo(new(0, 0), 0), new GoalDestroyInfo(new(1, 0), 0)],
            hidden.CellArchetype.GetGoalDestroyPositions(hidden, board));
    }

    [Fact]
    public void Spreading_carpet_reduces_its_goal_distance()
    {
        var goal = new CollectCells_Goal { targetCells = [new(GameCells.Of('s').cellArchetype, 5)] };
        var board = text.Build(".r./r.r", [".../s.."], [goal]);
        goal.OnLevelStart(board);
        Assert.Equal(5, goal.GoalDistance(board));
        board.TickUntilRest(false, 60);
        Assert.Equal(3, goal.GoalDistance(board));
    }

    /// <summary>Text boards put every cell on a single square. Larger ones extend to the right and upwards.</summary>
    static void PlaceLargeCells(BoardState board)
    {
        foreach (var cell in board.AllCells.ToList())
            for (int right = 0; right < cell.Size.X; right++)
                for (int up = 0; up < cell.Size.Y; up++)
                    board.Cells[cell.Position.X + right, cell.Position.Y - up, cell.Position.Z] = cell;
    }
}
