using Veyra.Match3;

namespace Veyra.Tests.Match3.Views;

public sealed class BeltMotionTests : LevelOnScreen
{
    [Fact]
    public void A_conveyor_belt_moves_with_its_tiles_and_returns_to_its_resting_picture()
    {
        Show(new DrawnLevel
        {
            board = ["yygr", "gryb", "bgrg"],
            layers = [["....", ">v..", "^<.."]],
            refills = false,
            TurnCount = 10,
            goals = new() { ["y"] = "50" },
        });
        var belt = Assert.Single(Rules.BoardState.AllCells.OfType<ConveyorBelt_Cell>(), cell => cell.Position.XY == new Int2(0, 1));
        var shown = (ConveyorBelt_CellViewData)Board.GetCellViewData(belt)!;
        var resting = shown.SpriteRenderer!.Sprite;
        var tile = Rules.BoardState.Tiles[0, 1]!;
        var view = (TweenTransform_TileViewData)Board.GetTileViewData(tile, false)!;

        Swipe(2, 1, 2, 0);
        StepUntil(() => view.Position.X > 0.5f);
        Assert.InRange(shown.Travel - view.Position.X, -0.01f, 0.01f);
        Assert.NotEqual(resting, shown.SpriteRenderer.Sprite);

        StepUntilRest();
        Assert.Equal(new Int2(1, 1), tile.Position);
        Assert.Equal(resting, shown.SpriteRenderer.Sprite);
    }
}
