namespace Veyra.Match3;

/// <summary>Lets a tile go once the view has shown how what held it opens.</summary>
sealed class TileRelease : PendingChange
{
    readonly Tile? tile;
    readonly Action<Tile> free;

    TileRelease(Tile? tile, Action<Tile> free)
    {
        this.tile = tile;
        this.free = free;
    }

    /// <param name="free">Gives the tile back what it could not do.</param>
    public static void AfterDelay(Tile tile, Action<Tile> free, BoardState boardState) =>
        boardState.MakeAfterPause(boardState.Animation.BoardView.AnimationSettings.LockedTileUnfreezeTime, new TileRelease(tile, free));

    public override void Make(BoardState boardState)
    {
        if (tile is not null) free(tile);
    }

    public override PendingChange CopyFor(BoardCopy copy) => new TileRelease(copy.Of(tile), free);
}
