using Veyra.Match3;

namespace Veyra.Tests.Match3.Tiles;

public class AssistTileTests
{
    readonly PieceBoard pieces = new();

    [Fact]
    public void An_assist_tile_hits_three_other_pieces_on_its_third_fill()
    {
        var board = pieces.Build("JJA/JJJ");
        pieces.Settle(board);
        Assert.Equal("JJA/JJJ", pieces.Hit(board, 2, 0, 2));
        pieces.Hit(board, 2, 0);
        Assert.Equal(2, board.AllTiles.Count());
    }

    [Fact]
    public void An_assist_tile_hits_goal_pieces_first()
    {
        for (uint seed = 1; seed < 20; seed++)
        {
            var board = pieces.Build("J1JJJ/AJJ1J/J1JJJ", "1", seed: seed);
            pieces.Settle(board);
            pieces.Hit(board, 0, 1, 3);
            Assert.Equal(3, PieceBoard.Collected(board));
        }
    }

    [Fact]
    public void An_assist_tile_avoids_targets_reserved_by_other_flights()
    {
        for (uint seed = 1; seed < 20; seed++)
        {
            var board = pieces.Build("A#1111", "1", seed: seed);
            pieces.Hit(board, 0, 0, 2);
            HomingTarget reserved = new(new(3, 0), board.Tiles[3, 0]);
            board.MarkedHomingPositions.Add(reserved);
            board.Damage(Int2.Zero, 1);
            board.ReleaseHomingTarget(reserved);
            Assert.Equal(".#.1..", pieces.Settle(board));
        }
    }

    // Two goals target the box, and then so does chance, as there is nothing else.
    [Fact]
    public void A_piece_chosen_repeatedly_by_an_assist_tile_takes_every_hit_and_is_released()
    {
        var board = pieces.Build("A#F", "FF");
        pieces.Settle(board);
        Assert.Equal(".#F", pieces.Hit(board, 0, 0, 3));
        Assert.Equal(2 * 3, PieceBoard.Collected(board));
        Assert.True(board.Tiles[2, 0] is { Frozen: false, CanMatch: true });
    }

    [Fact]
    public void A_frozen_assist_tile_does_not_fill()
    {
        var board = pieces.Build("AJ");
        pieces.Settle(board);
        board.Tiles[0, 0]!.Frozen = true;
        Assert.Equal("AJ", pieces.Hit(board, 0, 0, 3));
    }
}
