using Veyra.Match3;

namespace Veyra.Tests.Match3.Tiles;

public class AllPiecesTests
{
    const int Levels = 40;

    /// <summary>Levels with all of the game's pieces side by side, in ever new arrangements.</summary>
    [Fact]
    public void Any_mix_of_pieces_rests_after_each_move_and_plays_the_same_on_a_copy()
    {
        var letters = GameContent.Load<LevelLetters>("settings/match3/letters");
        char[] pieces = [.. letters.letters
            .Where(entry => entry.Value is [TileFactory and not CollectionBasket_TileFactory { Size.X: > 1 }])
            .Select(entry => entry.Key[0])];
        int moves = 0;
        Parallel.For(1, Levels + 1, seed => Interlocked.Add(ref moves, Play(Draw(letters, pieces, (uint)seed), (uint)seed)));
        Assert.True(moves > Levels * 20, $"Only {moves} moves.");
    }

    /// <summary>What a level's goal of "all" means, and that the goal check agrees.</summary>
    [Theory]
    [InlineData("1", "TileArchetype_Box: x1")]
    [InlineData("3", "TileArchetype_Box: x1")]
    [InlineData("K", "TileArchetype_ColouredBox: x2")]
    [InlineData("q", "TileArchetype_CollectionBasket: x8")]
    [InlineData("F", "TileArchetype_FixedCollectable: x10")]
    [InlineData("e", "TileArchetype_GravityCollectible: x1")]
    [InlineData("L", "TileArchetype_Lantern: x1")]
    [InlineData("Y", "Yellow: x10")]
    [InlineData("T", "Red: x1")]
    public void Each_kind_of_piece_can_be_a_level_goal(string letter, string goal)
    {
        var level = new DrawnLevel
        {
            letters = GameContent.Load<LevelLetters>("settings/match3/letters"),
            goals = new() { [letter] = "all" },
            board = [letter + "w"],
            refills = false,
        };
        level = (DrawnLevel)level.Copy();
        Assert.Equal([goal], level.Goals.SelectMany(made => made!.GetTargetNames()));
        Assert.Null(level.GoalValidationGetLongErrorString() ?? level.ParameterValidationGetLongErrorString());
    }

    static DrawnLevel Draw(LevelLetters letters, char[] pieces, uint seed)
    {
        var random = new RandomStream(seed);
        char Letter() => random.Index(3) == 0 ? pieces[random.Index(pieces.Length)] : '*';
        var level = new DrawnLevel
        {
            Name = $"mixture {seed}",
            letters = letters,
            colours = new() { [TileColour.Red] = 1, [TileColour.Green] = 1, [TileColour.Blue] = 1, [TileColour.Yellow] = 1 },
            goals = new() { ["r"] = "999" },
            board = [.. Enumerable.Range(0, 8).Select(_ => string.Concat(Enumerable.Range(0, 8).Select(_ => Letter())))],
        };
        return (DrawnLevel)level.Copy();
    }

    /// <returns>The number of moves made.</returns>
    static int Play(DrawnLevel level, uint seed)
    {
        var controller = new BoardController(level, new HiddenBoardView(), seed);
        var board = controller.BoardState;
        var search = new Match3AI(controller);
        Assert.True(board.AtRest);
        for (int move = 0; move < 25; move++)
        {
            if (search.FindPossibleMove(controller, AIMoveSearchType.Random) is not { } found)
            {
                if (!board.Moves.ShuffleUntilPossibleMove()) return move;
                continue;
            }
            string before = board.GetLayoutString(false).Replace("/", "/\n");
            var copy = controller.Clone();
            Match3AI.PerformAIMove(copy, found, 1000);
            Assert.Equal(before, board.GetLayoutString(false).Replace("/", "/\n"));
            Match3AI.PerformAIMove(controller, found, 1000);
            Assert.True(board.AtRest, $"{level.Name} doesn't rest after {found} on\n{before}");
            // After a tap, matches still depend on the last swap, which may have been tried on this board only.
            if (found.Type == AIMove.MoveType.SwapTiles) Assert.Equal(board.LayoutHashCode, copy.BoardState.LayoutHashCode);
        }
        return 25;
    }
}
