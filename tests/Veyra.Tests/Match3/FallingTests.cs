using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class FallingTests
{
    readonly TextBoard text = new();

    public FallingTests()
    {
        text.With('B', TextBoard.Plain("Blocker", kind => (kind.canFall, kind.swapType) = (false, TileSwapType.Fixed)));
        text.With('v', TextBoard.PlainCell("Gap", kind => (kind.allowTiles, kind.allowFall) = (false, true)));
        text.With('>', TextBoard.PlainCell("Right", gravity: Direction.Right));
        text.With('^', TextBoard.PlainCell("Up", gravity: Direction.Up));
    }

    [Fact]
    public void A_column_falls_together_one_row_a_tick()
    {
        var board = text.Build("r\ng\n.\n.");
        board.Tick();
        Assert.Equal(".\nr\ng\n.", text.Write(board));
        board.Tick();
        Assert.Equal(".\n.\nr\ng", text.Write(board));
        Assert.False(board.AtRest);
    }

    [Theory]
    [InlineData("slides past a blocker", "rg/B./..", "", "../B./rg")]
    [InlineData("slides off a heap under a blocker", "rB/g./..", "", ".B/../gr")]
    [InlineData("fills up from above", "../..", "rgby", "by/rg")]
    [InlineData("no square below a spawner's own is filled directly", "./.", "r", "./r")]
    [InlineData("falls through a gap", "r/v/v/.", "", "./././r")]
    [InlineData("nothing stays in a gap above a full square", "r/v/g", "", "r/./g")]
    [InlineData("follows the gravity of each square", "r./>.", "", "../.r")]
    [InlineData("no cell, no fall", "r/#/.", "", "r/#/.")]
    public void Tiles_fall_and_slide_to_the_right_resting_squares(string what, string rows, string feed, string settled)
    {
        var board = text.Build(rows.Replace('/', '\n'), feed);
        board.TickUntilRest(false, 40);
        Assert.True(board.AtRest, what);
        Assert.Equal(settled.Replace('/', '\n'), text.Write(board));
    }

    [Fact]
    public void A_tile_rises_where_gravity_points_up()
    {
        var board = text.Build("^\n^\n^");
        text.Put(board, 'r', 0, 2);
        board.TickUntilRest(false, 40);
        Assert.Equal("r\n.\n.", text.Write(board));
    }

    [Fact]
    public void A_tile_destroyed_in_a_gap_makes_room_for_the_next_one()
    {
        var board = text.Build("r#\nvg\n.B");
        board.Tick();
        board.Damage(new(0, 1), 1);
        board.TickUntilRest(false, 40);
        Assert.Equal(".#\n..\ngB", text.Write(board));
    }

    [Fact]
    public void A_wall_stops_a_tile()
    {
        var board = text.Build("r\n.");
        board.HorizontalWalls[0, 0] = true;
        board.TickUntilRest(false, 40);
        Assert.Equal("r\n.", text.Write(board));
    }

    [Theory]
    [InlineData("none", "../Br")]
    [InlineData("below the tile", "r./B.")]
    [InlineData("beside the tile", "r./B.")]
    [InlineData("above the free square", "r./B.")]
    [InlineData("beside the free square", "r./B.")]
    public void No_tile_slides_around_the_corner_of_a_wall(string wall, string settled)
    {
        var board = text.Build("r.\nB.");
        board.HorizontalWalls[0, 0] = wall == "below the tile";
        board.VerticalWalls[0, 0] = wall == "beside the tile";
        board.HorizontalWalls[1, 0] = wall == "above the free square";
        board.VerticalWalls[0, 1] = wall == "beside the free square";
        board.TickUntilRest(false, 40);
        Assert.Equal(settled.Replace('/', '\n'), text.Write(board));
    }

    [Fact]
    public void One_random_draw_decides_which_free_side_a_tile_slides_to()
    {
        var board = text.Build(".r.\n.B.\n...");
        var expected = board.Random;
        int side = expected.Real() < 0.5f ? 0 : 2;
        board.Tick();
        Assert.Equal(TileState.Falling, board.Tiles[side, 1]!.State);
    }

    [Fact]
    public void A_gravity_loop_does_not_keep_the_board_from_coming_to_rest()
    {
        text.With('1', TextBoard.PlainCell("A", kind => (kind.allowTiles, kind.allowFall) = (false, true), gravity: Direction.Right))
            .With('2', TextBoard.PlainCell("B", kind => (kind.allowTiles, kind.allowFall) = (false, true), gravity: Direction.Left));
        var board = text.Build("r.\n12\n..");
        board.TickUntilRest(false, 40);
        Assert.True(board.AtRest);
    }
}
