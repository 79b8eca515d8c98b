using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class MatchAnalyzerTests
{
    readonly TextBoard text = new();

    [Theory]
    [InlineData("rrr", "HorizontalRow 3 tiles, rows 3, new (1, 0)")]
    [InlineData("rrrr", "HorizontalRow 4 tiles, rows 4, new (2, 0)")]
    [InlineData("rrrrr", "HorizontalRow 5 tiles, rows 5, new (2, 0)")]
    [InlineData("r/r/r", "VerticalRow 3 tiles, rows 3, new (0, 1)")]
    [InlineData("rr/rr", "Box 4 tiles, rows , new (0, 1)")]
    [InlineData("rr/rr/rr", "MultiRow 6 tiles, rows 3 3, new (0, 1)")]
    [InlineData("rrr/rgb/rbg", "MultiRow 5 tiles, rows 3 3, new (0, 0)")]
    [InlineData("grb/rrr/grb", "MultiRow 5 tiles, rows 3 3, new (1, 1)")]
    [InlineData("rrrrr/gbrgb/bgrbg", "MultiRow 7 tiles, rows 3 5, new (2, 0)")]
    [InlineData("rrg/rrg/bbg", "Box 4 tiles, rows , new (0, 1)|VerticalRow 3 tiles, rows 3, new (2, 1)")]
    [InlineData("rrgrr/gbbgb", "")]
    public void Matches_are_recognised_by_their_shape(string rows, string expected)
    {
        var board = text.Build(rows.Replace('/', '\n'));
        var found = board.Matches.MatchAnalyzer.FindMatches(board.Tiles, null);
        Assert.Equal(expected, string.Join('|', found.Select(match =>
            $"{match.MatchType} {match.Tiles.Length} tiles, rows {string.Join(' ', match.Rows!.Select(row => row.Length))}, "
                + $"new {match.CreateNewTilePosition}")));
        Assert.Equal(expected != "", board.Matches.MatchAnalyzer.HasMatches(board.Tiles, Int2.Zero, new(9, 9)));
    }

    [Fact]
    public void A_moving_or_unmatchable_tile_breaks_a_match()
    {
        Action<Tile>[] changes =
        [
            tile => tile.State = TileState.Falling, tile => tile.CanMatch = false, tile => tile.AnimationType = AnimationType.TileFall,
        ];
        foreach (var change in changes)
        {
            var board = text.Build("rrr");
            change(board.Tiles[1, 0]!);
            Assert.Empty(board.Matches.MatchAnalyzer.FindMatches(board.Tiles, null));
        }
    }

    [Fact]
    public void A_match_creates_its_new_tile_where_the_player_moved_unless_that_tile_is_held()
    {
        var board = text.Build("grrr\nrbgb");
        var swap = new TileSwap(board.Tiles[0, 0]!, board.Tiles[0, 1]!);
        Assert.True(board.Moves.SwapTiles(swap, true));
        Assert.Equal(new Int2(0, 0), board.Matches.MatchAnalyzer.FindMatches(board.Tiles, swap).Single().CreateNewTilePosition);
        board.Tiles[0, 0]!.PreventSwap = true;
        Assert.Equal(new Int2(1, 0), board.Matches.MatchAnalyzer.FindMatches(board.Tiles, swap).Single().CreateNewTilePosition);
    }
}
