using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class BoardTickTests
{
    [Fact]
    public void Tile_and_cell_callbacks_run_in_a_fixed_order()
    {
        var log = new List<string>();
        var tileKind = SettingsAsset.Create<LoggingTileArchetype>("T");
        tileKind.Log = log;
        var tiles = SettingsAsset.Create<Standard_TileFactory>("T");
        tiles.TileArchetype = tileKind;
        var cellKind = SettingsAsset.Create<LoggingCellArchetype>("C");
        cellKind.Log = log;
        var cells = SettingsAsset.Create<LoggingCellFactory>("C");
        cells.CellArchetype = cellKind;
        var board = new TextBoard().With('T', tiles).With('T', cells).Build("T");

        board.Tick();
        Assert.Equal(
            "tile spawned, cell spawned, T board spawned, C board spawned, tile tick, cell tick, T board tick, C board tick", Taken(log));

        board.Moves.LogMoveMade();
        board.QueueOnTurnCallbacks = true;
        board.Tick();
        Assert.Equal("tile tick, cell tick, T board tick, C board tick, cell turn, tile turn, "
            + "cell rest, cell after move, T board after move, C board after move, cell late",
            Taken(log));
        // Changes made by the hooks after a move get two ticks to settle.
        Assert.False(board.AtRest);
        board.Tick();
        Assert.DoesNotContain("rest", Taken(log));
        board.Tick();
        Assert.Contains("cell rest", Taken(log));
        Assert.True(board.AtRest);
    }

    [Fact]
    public void A_destroyed_tile_is_removed_in_a_later_tick()
    {
        var text = new TextBoard();
        var board = text.Build("r");
        board.Tick();
        var gone = new List<Tile>();
        board.TileDestroyed += gone.Add;
        var tile = board.Tiles[0, 0]!;
        Assert.Same(tile, board.Damage(Int2.Zero, 1));
        board.Tick();
        Assert.Equal("r", text.Write(board));
        board.Tick();
        Assert.Equal(".", text.Write(board));
        Assert.Same(tile, Assert.Single(gone));
        Assert.True(tile.Removed);
    }

    [Fact]
    public void A_tick_limit_stops_a_board_that_never_rests()
    {
        var board = new TextBoard().Build("r");
        board.PushActiveAnimation();
        board.TickUntilRest(true, 5);
        Assert.Equal(7u, board.TickCount);
        Assert.False(board.Animation.BoardView.AnimationsEnabled);
    }

    [Theory]
    [InlineData(9, 9, -1, -1)]
    [InlineData(13, 10, 0, 0)]
    [InlineData(12, 10, -1, 0)]
    public void A_level_without_sections_gets_one_with_a_border_where_it_fits(int width, int height, int x, int y)
    {
        string row = new('.', width);
        var board = new TextBoard().Build(string.Join('\n', Enumerable.Repeat(row, height)));
        Assert.Equal(new Int2(x, y), board.ActiveSection.Position);
    }

    [Fact]
    public void Board_colours_are_ranked_by_count_and_ties_by_first_appearance()
    {
        var board = new TextBoard().Build("gbr\nbrg\nggg");
        Assert.Equal(TileColour.Green, board.GetPopularBoardColour(0));
        Assert.Equal(TileColour.Blue, board.GetPopularBoardColour(1));
        Assert.Equal(TileColour.Red, board.GetPopularBoardColour(2));
        Assert.Null(board.GetPopularBoardColour(3));
        Assert.Equal(TileColour.Blue, board.GetPopularBoardColour(0, gem => gem.Colour != TileColour.Green));
    }

    static string Taken(List<string> log)
    {
        string all = string.Join(", ", log);
        log.Clear();
        return all;
    }

    sealed class LoggingTileArchetype : TileArchetype<Tile>
    {
        public List<string> Log = [];

        public override void OnBoardSpawned(BoardState boardState) => Log.Add("T board spawned");

        public override void OnBoardTick(BoardState boardState) => Log.Add("T board tick");

        public override void OnBoardRestAfterMove(BoardState boardState) => Log.Add("T board after move");

        protected override void OnTileSpawned(Tile tile, BoardState boardState) => Log.Add("tile spawned");

        protected override void OnTileTick(Tile tile, BoardState boardState) => Log.Add("tile tick");

        protected override void OnTileTurn(Tile tile, BoardState boardState) => Log.Add("tile turn");
    }

    sealed class LoggingCell(ICellArchetype archetype, Int3 position, Match3Level.LevelCell entry)
        : Cell(archetype, position, Int2.One, Direction.Down, 1, entry);

    sealed class LoggingCellFactory : CellFactory
    {
        public override Cell CreateCell(Int3 position, Match3Level.LevelCell entry) => new LoggingCell(CellArchetype, position, entry);
    }

    sealed class LoggingCellArchetype : CellArchetype<LoggingCell>
    {
        public List<string> Log = [];

        public override void OnBoardSpawned(BoardState boardState) => Log.Add("C board spawned");

        public override void OnBoardTick(BoardState boardState) => Log.Add("C board tick");

        public override void OnBoardRestAfterMove(BoardState boardState) => Log.Add("C board after move");

        protected override void OnCellSpawned(LoggingCell cell, Tile? tile, BoardState boardState) => Log.Add("cell spawned");

        protected override void OnCellTick(LoggingCell cell, BoardState boardState) => Log.Add("cell tick");

        protected override void OnTurn(LoggingCell cell, BoardState boardState) => Log.Add("cell turn");

        protected override void OnCellRest(LoggingCell cell, BoardState boardState) => Log.Add("cell rest");

        protected override void OnCellRestAfterMove(LoggingCell cell, BoardState boardState) => Log.Add("cell after move");

        protected override void OnCellRestAfterMoveLate(LoggingCell cell, BoardState boardState) => Log.Add("cell late");
    }
}
