using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class Match3AITests
{
    readonly TextBoard text = new();

    [Fact]
    public void The_move_search_lists_exactly_the_swaps_that_make_a_match()
    {
        const string letters = "rgby";
        var random = new RandomStream(11);
        int listed = 0;
        for (int round = 0; round < 60; round++)
        {
            // Boards with and without existing lines, and with a few empty squares.
            string rows = string.Join('\n', Enumerable.Range(0, 6).Select(_ =>
                string.Concat(Enumerable.Range(0, 7)
                    .Select(_ => random.Index(30) == 0 ? '.' : letters[random.Index(round % 2 == 0 ? 4 : 3)]))));
            var controller = Play(rows);
            var search = new Match3AI(controller);
            search.FindAllPossibleMoves(controller);
            Assert.Equal(TryAllSwaps(controller.BoardState), search.FoundMoves);
            Assert.Equal(rows, text.Write(controller.BoardState));
            Assert.Null(controller.BoardState.Moves.LastSwap);
            listed += search.FoundMoves.Count;
        }
        Assert.True(listed > 100);
    }

    [Fact]
    public void The_move_search_finds_the_largest_match_for_hints()
    {
        var search = new Match3AI(Play("""
            bgryb
            rrgrr
            ygyby
            bybgb
            ggyyg
            """));
        var move = search.GetPossibleMove(AIMoveSearchType.LargestMatch);
        Assert.Equal(new AIMove(AIMove.MoveType.SwapTiles, new(2, 0), new(2, 1), TileColour.Red), move);
    }

    [Fact]
    public void The_move_search_finds_nothing_when_no_move_is_possible()
    {
        var search = new Match3AI(Play("rgb\ngbr"));
        foreach (var type in Enum.GetValues<AIMoveSearchType>()) Assert.Null(search.GetPossibleMove(type));
        Assert.Throws<InvalidOperationException>(() => search.GetPossibleMove((AIMoveSearchType)9));
    }

    [Fact]
    public void The_move_search_counts_matched_tiles_again_when_they_are_destroyed()
    {
        var controller = Play("rrg\ngbr");
        var search = new Match3AI(controller);
        search.FindAllPossibleMoves(controller);
        Assert.Equal(6, search.MatchedOrDestroyedTiles(controller, search.FoundMoves[0]));
        Assert.Equal(3, search.MatchSize(controller, search.FoundMoves[0]));
    }

    BoardController Play(string rows)
    {
        var board = text.Build(rows);
        return new(SettingsAsset.Create<Match3Level>("Text"), board, board.Goals);
    }

    // Brute force: make each swap, check it and undo it.
    static List<AIMove> TryAllSwaps(BoardState board)
    {
        var moves = new List<AIMove>();
        foreach (var tile in board.AllTiles.ToArray())
        {
            foreach (var step in DirectionUtils.DirectionVectors)
            {
                var start = tile.Position;
                var target = start + step;
                if (!board.Tiles.Contains(target)) continue;
                var trial = board.Clone();
                var moved = trial.Tiles[start]!;
                var swap = trial.Tiles[target] is { } other ? new TileSwap(moved, other) : new TileSwap(moved, target);
                if (!trial.Moves.SwapTiles(swap, false)) continue;
                var matches = trial.Matches.MatchAnalyzer.FindMatches(trial.Tiles, swap);
                if (matches.Count > 0) moves.Add(new(AIMove.MoveType.SwapTiles, start, target, matches[0].MatchColour));
            }
        }
        return moves;
    }
}
