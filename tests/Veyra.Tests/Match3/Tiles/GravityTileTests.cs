using Veyra.Match3;

namespace Veyra.Tests.Match3.Tiles;

public class GravityTileTests
{
    readonly PieceBoard pieces = new();

    [Theory]
    [InlineData("e/./.", "././.", 1)]
    [InlineData("e/1/.", "e/1/.", 0)]
    [InlineData("e#/.#/#y", ".#/.#/#y", 1)] // no square below
    [InlineData("e/e", "./.", 2)]
    public void Collectibles_leave_the_board_where_no_square_lies_below_them(string rows, string after, int collected)
    {
        var board = pieces.Build(rows, "e");
        Assert.Equal((after, collected), (pieces.Settle(board), PieceBoard.Collected(board)));
    }

    [Fact]
    public void A_wall_keeps_a_collectible_on_the_board()
    {
        var board = pieces.Build("e/.");
        board.HorizontalWalls[0, 1] = true;
        Assert.Equal("./e", pieces.Settle(board));
    }

    [Theory]
    // Past gaps and others of its kind, to the first thing in the way
    [InlineData("e/./e/1/2", "(0, 3)")]
    [InlineData("e/./.", "")]
    // Blocked below: to the right before the left, and only where nothing comes from above
    [InlineData("#e#/1#1", "(2, 1)")]
    [InlineData("#e#/1##", "(0, 1)")]
    [InlineData("#e1/1#1", "(0, 1)")]
    public void Homing_bombs_target_the_first_obstacle_in_the_way_of_a_collectible(string rows, string expected)
    {
        var board = pieces.Build(rows);
        var tile = board.AllTiles.First(tile => tile.TileArchetype == pieces['e'].TileArchetype);
        Assert.Equal(expected, string.Join(' ', tile.TileArchetype.GetGoalDestroyPositions(tile, board).Select(info => info.position)));
    }

    [Theory]
    [InlineData("e/1/1", 3)]
    [InlineData("D/1/1", 1)] // the edge beside it is nearest
    public void The_goal_distance_of_a_collectible_is_its_shortest_way_off_the_board(string rows, int distance)
    {
        var board = pieces.Build(rows);
        Assert.Equal(distance, DistanceOf(board.Tiles[0, 0]!, board));
    }

    [Fact]
    public void The_way_off_the_board_for_a_complex_collectible_goes_around_walls()
    {
        var board = pieces.Build("111/1D1/111");
        Assert.Equal(2, DistanceOf(board.Tiles[1, 1]!, board));
        board.VerticalWalls[0, 1] = board.VerticalWalls[1, 1] = board.HorizontalWalls[1, 0] = true;
        board.HorizontalWalls[1, 2] = true;
        Assert.Equal(3, DistanceOf(board.Tiles[1, 1]!, board));
        board.HorizontalWalls[1, 1] = true;
        Assert.Equal(0, DistanceOf(board.Tiles[1, 1]!, board));
    }

    // Two squares whose tiles fall to each other.
    [Fact]
    public void Measuring_the_way_of_a_collectible_ends_even_if_gravity_forms_a_loop()
    {
        var board = pieces.Build("e/.");
        board.Cells[0, 1, 0]!.SetGravity(Direction.Up, board);
        var tile = board.Tiles[0, 0]!;
        Assert.Equal(2, DistanceOf(tile, board));
        Assert.Empty(tile.TileArchetype.GetGoalDestroyPositions(tile, board));
    }

    [Theory]
    [InlineData("N", "y#/.#/.N", "y#/.#/.N")]
    [InlineData("E", "y../11E", "..y/11E")]
    [InlineData("W", "..y/W11", "y../W11")]
    public void A_gravity_switch_changes_gravity_on_the_whole_board(string letter, string rows, string after)
    {
        var board = pieces.Build(rows);
        pieces.Settle(board);
        var place = board.AllTiles.First(tile => tile.TileArchetype == pieces[letter[0]].TileArchetype).Position;
        Assert.Equal(after.Replace('E', 'N').Replace('W', 'N'), pieces.Hit(board, place.X, place.Y));
        Assert.Single(board.AllCells.Select(cell => cell.Gravity).Distinct());
    }

    static int DistanceOf(Tile tile, BoardState board) => tile.TileArchetype.GetGoalDistance(tile, board, 1);
}
