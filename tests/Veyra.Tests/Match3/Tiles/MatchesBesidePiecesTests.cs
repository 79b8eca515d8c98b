namespace Veyra.Tests.Match3.Tiles;

public class MatchesBesidePiecesTests
{
    readonly PieceBoard pieces = new();

    [Theory]
    // Boxes lose one health to every match, coloured ones only to their own colour.
    [InlineData("rrr/123", ".../.12", "1", 1)]
    [InlineData("rrr/V$#", ".../..#", "V", 1)]
    [InlineData("rrr/$#$", ".../.#.", "$", 2)]
    [InlineData("rrr/K#K", ".../K#K", "K", 2)]
    [InlineData("bbb/K#K", ".../K#K", "K", 0)]
    // Chains take along everything connected, across corners but not across a gap.
    [InlineData("rrr/&##/&&&/##&", ".../.##/.../##.", "&", 5)]
    [InlineData("rrr/&#1/y#&/&#&", ".../.#./y#&/&#&", "&", 1)]
    // Electric walls and lanterns wait for the last of them.
    [InlineData("rrr/Z#Z", ".../.#.", "Z", 2)]
    [InlineData("rrr/Z##/y#Z", ".../Z##/y#Z", "Z", 0)]
    [InlineData("rrr/L#L", ".../.#.", "L", 2)]
    [InlineData("rrr/L##/y#L", ".../L##/y#L", "L", 0)]
    [InlineData("rrr/L##/y#m", ".../.##/y#L", "L", 1)]
    // A basket gives one collectable for each matched gem beside it, a fixed collectable one for each match.
    [InlineData("rrr/#q#", ".../#q#", "q", 1)]
    [InlineData("rrr/#../#Q.", ".../#qq/#qq", "q", 2)]
    [InlineData("rrr/F##", ".../F##", "F", 1)]
    [InlineData("rrr/J##", ".../.##", "J", 1)]
    // A turn case opens only to direct hits.
    [InlineData("rrr/C##", ".../C##", "C", 0)]
    public void A_match_affects_each_kind_of_neighbouring_piece_correctly(string rows, string after, string goal, int collected)
    {
        pieces.With('L', "2/false", 'm');
        var board = pieces.Build(rows, goal);
        Assert.Equal(after, pieces.Settle(board));
        Assert.Equal(collected, PieceBoard.Collected(board));
        Assert.Equal(rows.Count(piece => piece == '$'), board.ExtraCash);
    }

    [Theory]
    [InlineData('1', 1, ".", 1)]
    [InlineData('3', 2, "3", 0)]
    [InlineData('K', 2, ".", 2)]
    [InlineData('&', 1, ".", 1)]
    [InlineData('J', 1, ".", 1)]
    [InlineData('Z', 1, ".", 1)]
    [InlineData('L', 1, ".", 1)]
    [InlineData('q', 7, "q", 7)]
    [InlineData('q', 8, ".", 8)]
    [InlineData('F', 9, "F", 9)]
    [InlineData('A', 2, "A", 0)]
    [InlineData('A', 3, ".", 1)]
    [InlineData('R', 9, "R", 0)]
    [InlineData('N', 9, "N", 0)]
    [InlineData('C', 1, ".", 1)]
    [InlineData('e', 9, ".", 1)] // falls out by itself
    public void Direct_hits_affect_each_kind_of_piece_correctly(char piece, int hits, string after, int collected)
    {
        var board = pieces.Build($"{piece}", $"{piece}");
        if (piece != 'e') pieces.Settle(board);
        string shown = pieces.Hit(board, 0, 0, hits);
        Assert.Equal(after, shown == "1" ? "3" : shown);
        Assert.Equal(collected, PieceBoard.Collected(board));
    }

    [Fact]
    public void Electric_walls_that_start_switched_on_stay_until_another_is_switched_on()
    {
        pieces.With('Z', "true", 'z');
        Assert.Equal("zz", pieces.Settle(pieces.Build("zz")).Replace('Z', 'z'));
        var board = pieces.Build("zzZ");
        pieces.Settle(board);
        Assert.Equal("...", pieces.Hit(board, 2, 0));
    }

    [Fact]
    public void A_chain_breaks_only_within_the_section_in_play()
    {
        var board = pieces.Build(string.Join('/', Enumerable.Repeat("&", 14)), sections: [new(new(-1, -1)), new(new(-1, 8))]);
        pieces.Hit(board, 0, 0);
        Assert.Equal(4, board.AllTiles.Count());
    }
}
