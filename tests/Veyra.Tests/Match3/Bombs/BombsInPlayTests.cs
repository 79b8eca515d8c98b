using Veyra.Match3;

namespace Veyra.Tests.Match3.Bombs;

/// <summary>Whole games on boards full of bombs, with a slow view.</summary>
public sealed class BombsInPlayTests : GameTest
{
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    public void A_board_full_of_bombs_comes_to_rest_after_every_move(uint seed)
    {
        var controller = new BoardController(MakeLevel(), new SlowView(seed), seed);
        var board = controller.BoardState;
        var random = new RandomStream(seed);
        string[] kinds = ["Homing", "Large", "HorizontalRocket", "VerticalRocket", "Rainbow"];
        var moves = new List<AIMove>();
        for (int turn = 0; turn < 40; turn++)
        {
            for (int i = 0; i < 6; i++)
            {
                var place = new Int2(random.Index(board.Tiles.Width), random.Index(board.Tiles.Height));
                if (board.Tiles[place] is StandardColour_Tile { Frozen: false })
                    board.Tiles[place] = GameContent.Load<TileFactory>("settings/match3/bombs/" + kinds[random.Index(5)]).CreateTile(
                        place, board, default);
            }
            moves.Clear();
            board.Moves.FindAllMoves(moves);
            var move = moves[random.Index(moves.Count)];
            string before = board.GetLayoutString(false);
            if (move.Type == AIMove.MoveType.TapTile) controller.TapTile(board.Tiles[move.TileA]!);
            else controller.SwapTiles(new(board.Tiles[move.TileA]!, board.Tiles[move.TileB]!));
            int frames = 0;
            while (!board.AtRest && frames++ < 2000)
            {
                Step(seconds: 1 / 60f);
                controller.UpdateBoard();
                if (frames % 9 == 0) AssertThatACopyRests(board);
            }
            Assert.True(board.AtRest, $"{move} never ends on {before}");
            Assert.True(board.Spawning.SpawningEnabled && !board.RainbowBombActive);
            var free = board.AllTiles.Where(tile => !board.Positioning.AnyCellHasTag(tile.Position, CellTag.Lock));
            Assert.DoesNotContain(free, tile => tile.Frozen || tile.Invincible || tile is Bomb_Tile { Exploded: true });
        }
        Assert.DoesNotContain(Log, line => line.Kind == LogKind.Exception);
    }

    /// <summary>A spawner may look ahead on a copy at any moment.</summary>
    static void AssertThatACopyRests(BoardState board)
    {
        string before = board.GetLayoutString(false);
        int code = board.LayoutHashCode;
        var copy = board.Clone();
        copy.TickUntilRest(false, 300);
        Assert.True(copy.AtRest, $"A copy made in the middle of a move never rests: {before}");
        Assert.Equal(code, board.LayoutHashCode);
    }

    /// <summary>Gems, with every kind of obstacle to a bomb.</summary>
    static Match3Level MakeLevel()
    {
        var sample = new DrawnLevel
        {
            letters = GameContent.Load<LevelLetters>("settings/match3/letters"),
            colours = new() { [TileColour.Red] = 1, [TileColour.Blue] = 1, [TileColour.Green] = 1, [TileColour.Yellow] = 1 },
            goals = new() { ["r"] = "500", ["3"] = "all", ["c"] = "all" },
            board = ["*********", "**k***k**", "*********", "**3#*#3**", "****J****", "*m**w**m*", "*********", "A**K*K**A", "*********"],
            layers = [[".........", ".........", "...ccc...", "...c.c...", "...ccc...",
                ".........", "....s....", ".........", "........."]],
        };
        return (Match3Level)sample.Copy();
    }

    /// <summary>Every animation takes a few frames.</summary>
    sealed class SlowView(uint seed) : IBoardView
    {
        RandomStream random = new(seed);

        public bool AnimationsEnabled { get; set; } = true;

        public IAnimationSettings AnimationSettings { get; } = GameContent.Load<AnimationSettings>("settings/match3/animation");

        public Task RunAnimation(TileAnimationEvent request) => Show();

        public Task RunAnimation(CellAnimationEvent request) => Show();

        public Task RunAnimation(BoardAnimationEvent request) => Show();

        Task Show() => AnimationsEnabled ? Wait.Frames(1 + random.Index(12)).AsTask() : Task.CompletedTask;
    }
}
