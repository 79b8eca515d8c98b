namespace Veyra.Tests.Match3.Tiles;

public class SpreadingTileTests
{
    readonly PieceBoard pieces = new();

    [Theory]
    [InlineData("J", 1)]
    [InlineData("Jy", 2)]
    [InlineData("J.", 2)]
    [InlineData("J1", 1)]
    [InlineData("J#y", 1)]
    [InlineData("yJy", 2)]
    [InlineData("Jh", 1)]
    public void Jelly_spreads_to_one_gem_or_gap_after_a_move(string rows, int jellies)
    {
        var board = pieces.Build(rows);
        Assert.Equal(1, pieces.Settle(board).Count(letter => letter == 'J'));
        Assert.Equal(jellies, pieces.EndTurn(board).Count(letter => letter == 'J'));
    }

    [Fact]
    public void Jelly_pauses_after_losing_a_piece_and_spares_gems_that_goals_need()
    {
        var board = pieces.Build("J#Jyyb");
        pieces.Settle(board);
        board.Damage(Int2.Zero, 1);
        Assert.Equal(".#Jyyb", pieces.EndTurn(board));
        Assert.Equal(".#JJyb", pieces.EndTurn(board));

        var guarded = pieces.Build("Jy", "y");
        pieces.Settle(guarded);
        Assert.Equal("Jy", pieces.EndTurn(guarded));
    }

    [Theory]
    [InlineData("Rbg/ygb", 3)]
    [InlineData("Rrb/rgr", 2)]
    [InlineData("Rrr", 0)]
    [InlineData("Rh1", 0)]
    public void A_full_mixing_pot_paints_up_to_three_gems(string rows, int painted)
    {
        var board = pieces.Build(rows);
        pieces.Settle(board);
        int red = pieces.Show(board).Count(letter => letter == 'r');
        pieces.Hit(board, 0, 0, 2);
        Assert.Equal(red, pieces.Show(board).Count(letter => letter == 'r'));
        board.Damage(Int2.Zero, 1);
        Assert.Equal(red + painted, pieces.Show(board).Count(letter => letter == 'r'));
        pieces.Settle(board);
    }
}
