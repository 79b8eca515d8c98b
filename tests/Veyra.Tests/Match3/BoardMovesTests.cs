using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class BoardMovesTests
{
    readonly TextBoard text = new();

    public BoardMovesTests()
    {
        text.With('B', TextBoard.Plain("Blocker", kind => (kind.canFall, kind.swapType) = (false, TileSwapType.Fixed)));
        text.With('S', TextBoard.Plain("Slider", kind => kind.swapType = TileSwapType.SwapAlways));
    }

    [Theory]
    [InlineData("rg", "", null)]
    [InlineData("rB", "", "Tile B is a fixed tile (has tile archetype: Blocker)")]
    [InlineData("Br", "", "Tile A is a fixed tile (has tile archetype: Blocker)")]
    [InlineData("rg", "freeze A", "Tile A is currently can't be swapped")]
    [InlineData("rg", "hold B", "Tile B is currently can't be swapped")]
    [InlineData("rg", "unmatch B", "Tile B cannot be matched with")]
    [InlineData("rg", "animate A", "Tile A is currently animating")]
    [InlineData("rg", "wall", "There is a wall between these positions")]
    [InlineData("rg", "section", "Tile A position is outside active section on board")]
    public void An_invalid_swap_is_refused_with_the_reason(string rows, string change, string? reason)
    {
        var board = text.Build(rows, sections: [new(change == "section" ? Int2.Zero : new(-1, -1))]);
        Tile a = board.Tiles[0, 0]!, b = board.Tiles[1, 0]!;
        switch (change)
        {
            case "freeze A": a.Frozen = true; break;
            case "hold B": b.PreventSwap = true; break;
            case "unmatch B": b.CanMatch = false; break;
            case "animate A": a.AnimationType = AnimationType.TileFall; break;
            case "wall": board.VerticalWalls[0, 0] = true; break;
        }
        var swap = new TileSwap(a, b);
        Assert.Equal(reason, swap.SwapInvalidReason(board));
        Assert.Equal(reason is null, board.Moves.SwapTiles(swap, false));
        Assert.Same(reason is null ? b : a, board.Tiles[0, 0]);
    }

    [Fact]
    public void A_shuffle_leaves_protected_squares_alone()
    {
        Int2[] kept = [new(0, 0), new(1, 1), new(2, 2), new(3, 3)];
        var board = text.Build("rgbr\ngbrg\nbrgb\nrgbr", keptFromShuffles: kept);
        var before = Array.ConvertAll(kept, square => board.Tiles[square]);
        Assert.True(board.Moves.ShuffleUntilPossibleMove());
        Assert.Equal(before, kept.Select(square => board.Tiles[square]));
    }

    [Theory]
    [InlineData("rgr/brb", true)]
    [InlineData("rgb/gbr", false)]
    [InlineData("rg/gr", false)]
    [InlineData("SB", false)]
    [InlineData("Sr", true)]
    public void The_board_knows_whether_any_move_is_possible(string rows, bool possible)
    {
        var board = text.Build(rows.Replace('/', '\n'));
        string before = text.Write(board);
        Assert.Equal(possible, board.Moves.IsMovePossible());
        Assert.Equal(before, text.Write(board));
        if (rows[0] != 'S') return;
        // A refused swap isn't a move, whichever tile causes it.
        board.Tiles[1, 0]!.CanMatch = false;
        Assert.False(board.Moves.IsMovePossible());
        board.Tiles[1, 0]!.CanMatch = true;
        board.Tiles[0, 0]!.Frozen = true;
        Assert.False(board.Moves.IsMovePossible());
    }

    [Fact]
    public void Matches_left_in_an_earlier_section_create_no_moves_in_the_next_one()
    {
        var board = text.Build("rrr#gbgg", sections: [new(new Int2(3, -1))]);
        var moves = new List<AIMove>();
        board.Moves.FindAllMoves(moves);
        Assert.Equal([(new Int2(4, 0), new Int2(5, 0)), (new Int2(5, 0), new Int2(4, 0))], moves.Select(move => (move.TileA, move.TileB)));
    }

    [Fact]
    public void A_shuffle_finds_a_move_and_leaves_held_tiles_alone()
    {
        const string rows = "rgbB\ngbrg\nbrgb\nrgbr";
        var board = text.Build(rows, seed: 3);
        var held = board.Tiles[1, 1]!;
        held.PreventSwap = true;
        int told = 0;
        board.Moves.Shuffle += () => told++;
        Assert.False(board.Moves.IsMovePossible());
        Assert.True(board.Moves.ShuffleUntilPossibleMove());
        Assert.Equal(1, told);
        Assert.Same(held, board.Tiles[1, 1]);
        Assert.Equal('B', text.Write(board)[3]);
        Assert.Equal(rows.Order(), text.Write(board).Order());
        Assert.True(board.Moves.IsMovePossible());
        Assert.False(board.Matches.MatchAnalyzer.HasMatches(board.Tiles, Int2.Zero, new(3, 3)));

        // The same seed gives the same shuffle.
        var again = text.Build(rows, seed: 3);
        again.Tiles[1, 1]!.PreventSwap = true;
        again.Moves.ShuffleUntilPossibleMove();
        Assert.Equal(text.Write(board), text.Write(again));
    }
}
