using Veyra.Match3;

namespace Veyra.Tests.Match3.Tiles;

public class WildcardTileTests
{
    readonly PieceBoard pieces = new();

    // The wildcard swaps with the gem to its right, or below.
    [Theory]
    [InlineData("wgrr", 1, 0, true, "g...")]
    [InlineData("wgby", 1, 0, false, "wgby")]
    // Five in a row beat more gems without such a row.
    [InlineData("##b##/##b##/ggwgg/rryrr", 0, 1, true, null)]
    public void A_swapped_wildcard_takes_the_colour_of_the_best_match(string rows, int right, int down, bool stands, string? after)
    {
        var board = pieces.Build(rows);
        pieces.Settle(board);
        var wildcard = (StandardColour_Tile)board.AllTiles.First(tile => tile is StandardColour_Tile { Colour: TileColour.Wildcard });
        var controller = new BoardController(SettingsAsset.Create<Match3Level>("Swap"), board, board.Goals);
        var other = board.Tiles[wildcard.Position + new Int2(right, down)]!;
        Assert.Equal(stands, controller.SwapTiles(new TileSwap(wildcard, other)));
        Assert.Equal(stands, wildcard.Colour != TileColour.Wildcard);
        string shown = pieces.Settle(board);
        if (after is not null) Assert.Equal(after, shown);
    }

    [Fact]
    public void A_wildcard_takes_no_colour_from_outside_the_active_section()
    {
        // The first two columns are in play.
        var board = pieces.Build("wgrr", sections: [new(new(-12, -1))]);
        var controller = new BoardController(SettingsAsset.Create<Match3Level>("Swap"), board, board.Goals);
        Assert.False(controller.SwapTiles(new TileSwap(board.Tiles[0, 0]!, board.Tiles[1, 0]!)));
        Assert.Equal("wgrr", pieces.Show(board));
    }

    [Fact]
    public void Hints_include_the_moves_of_wildcards()
    {
        var board = pieces.Build("wgrr/gybg");
        pieces.Settle(board);
        Assert.True(board.Moves.IsMovePossible());
        var search = new Match3AI(new BoardController(SettingsAsset.Create<Match3Level>("Hint"), board, board.Goals));
        Assert.Equal(new AIMove(AIMove.MoveType.SwapTiles, Int2.Zero, new(1, 0), TileColour.Red),
            search.GetPossibleMove(AIMoveSearchType.LargestMatch));
        Assert.Equal("wgrr/gybg", pieces.Show(board));
    }

    [Theory]
    [InlineData(5, 5, 4, 6, true)]
    [InlineData(5, 5, 5, 5, false)]
    [InlineData(3, 5, 4, 4, true)]
    [InlineData(3, 3, 3, 3, false)]
    public void A_match_with_a_row_of_five_beats_a_larger_match_without_one(int rowA, int tilesA, int rowB, int tilesB, bool firstWins)
    {
        var first = Match(rowA, tilesA);
        var second = Match(rowB, tilesB);
        Assert.Same((firstWins ? first : second).Tiles, Wildcard_TileArchetype.GetLargestMatch(first, second).Tiles);

        static TileMatch Match(int row, int tiles) => new() { Tiles = new Tile[tiles], Rows = [new Tile[row]] };
    }
}
