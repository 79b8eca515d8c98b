using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class BoardCopyTests
{
    readonly TextBoard text = new();

    [Fact]
    public void A_copied_board_continues_exactly_like_the_original()
    {
        var board = text.Build("""
            ..#..
            .#...
            ....r
            .#r.y
            .....
            """, "rgbyrgbyuurgbyrgbyuorgbyrgby", seed: 5);
        int tick = 0;
        for (; tick == 0 || !board.AtRest; tick++)
        {
            // Also in mid-fall, with a random draw for each tile that can go either way.
            var copy = board.Clone();
            board.Tick();
            copy.Tick();
            Assert.Equal(board.LayoutHashCode, copy.LayoutHashCode);
            Assert.Equal(board.Random, copy.Random);
        }
        Assert.InRange(tick, 8, 40);
    }

    [Fact]
    public void Pieces_on_a_copied_board_refer_only_to_pieces_of_the_copy()
    {
        text.With('v', TextBoard.PlainCell("Gap", kind => (kind.allowTiles, kind.allowFall) = (false, true)));
        var board = text.Build("r\nv\nv\n.\n.");
        board.Tick();
        var tile = board.Tiles[0, 1]!;
        Assert.Same(board.Cells[0, 3, 0], tile.ExtendedFallCell);
        board.MarkedHomingPositions.Add(new(tile.Position, tile));

        var copy = board.Clone();
        var copied = copy.Tiles[0, 1]!;
        Assert.NotSame(tile, copied);
        Assert.Same(copy.Cells[0, 3, 0], copied.ExtendedFallCell);
        Assert.Same(copied, copy.Cells[0, 3, 0]!.ExtendedFallTile);
        Assert.Same(copied, copy.MarkedHomingPositions.Single().TargetTile);
    }

    [Fact]
    public void Copying_a_board_ends_running_animations_only_on_the_copy()
    {
        var view = new EndlessView();
        var board = text.Build("r", view: view);
        var cell = board.Cells[0, 0, 0]!;
        var ended = new List<Cell>();
        cell.RunAnimation(new(AnimationType.LockDamaged, cell), ended.Add, board);
        Assert.False(board.AtRest);
        var copy = board.Clone();
        Assert.Same(copy.Cells[0, 0, 0], Assert.Single(ended));
        Assert.True(copy.AtRest);
        Assert.False(board.AtRest);
    }

    [Fact]
    public void A_copied_board_keeps_its_active_section()
    {
        var board = text.Build("r", sections: [new(new(0, 0)), new(new(5, 0)), new(new(9, 0))]);
        board.SetNextSectionActive();
        var copy = board.Clone();
        Assert.Same(copy.LevelSections[1], copy.ActiveSection);
        Assert.NotSame(board.ActiveSection, copy.ActiveSection);
    }

    /// <summary>Never finishes an animation.</summary>
    sealed class EndlessView : IBoardView
    {
        public bool AnimationsEnabled { get; set; } = true;

        public IAnimationSettings AnimationSettings => new HiddenBoardView().AnimationSettings;

        public Task RunAnimation(TileAnimationEvent request) => new TaskCompletionSource().Task;

        public Task RunAnimation(CellAnimationEvent request) => new TaskCompletionSource().Task;

        public Task RunAnimation(BoardAnimationEvent request) => new TaskCompletionSource().Task;
    }
}
