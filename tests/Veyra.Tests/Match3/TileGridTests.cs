using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class TileGridTests
{
    readonly TextBoard text = new();

    [Fact]
    public void The_tile_grid_tracks_every_change_to_a_tile()
    {
        text.With('2', TextBoard.Plain("Big", size: new(2, 2)));
        var board = text.Build("rgbr\ngbrg\n..rb\n2.gr");
        var gem = (StandardColour_Tile)board.Tiles[2, 1]!;
        Action[] changes =
        [
            () => gem.State = TileState.Falling,
            () => gem.State = TileState.Exploding,
            gem.Remove,
            gem.ResetState,
            () => gem.AnimationType = AnimationType.TileSpawned,
            gem.StopTrackingAnimation,
            () => gem.CanMatch = false,
            () => gem.CanMatch = true,
            () => gem.Hold(TileHold.Unmatchable),
            () => gem.Release(TileHold.Unmatchable),
            () => gem.Colour = TileColour.Orange,
            () => Assert.True(board.Moves.SwapTiles(new(gem, board.Tiles[3, 1]!), true)),
            () => board.Tiles[0, 3]!.State = TileState.Matched,
            () => board.Tiles[0, 0] = null,
            () => text.Put(board, 'y', 0, 0),
        ];
        foreach (var change in changes)
        {
            change();
            AssertUpToDate(board);
            AssertUpToDate(board.Clone());
        }
    }

    /// <summary>Checks that what the grid has cached matches its tiles.</summary>
    internal static void AssertUpToDate(BoardState board)
    {
        var tiles = board.Tiles;
        for (int i = 0; i < tiles.Items.Length; i++)
        {
            var (tile, place) = (tiles.Items[i], tiles.PlaceOf(i));
            var marks = tile?.Marks ?? SquareMarks.Empty;
            bool isRight = tiles.Has(i, marks) && !tiles.Has(i, ~marks)
                && tiles.Colours[ColourLines.PlaceOf(place.X, place.Y, tiles.Height)] == (tile?.ColourToMatch ?? 0);
            Assert.True(isRight, $"The grid has missed a change of {tile?.ToString() ?? "the empty square"} at {place}.");
        }
    }
}
