namespace Veyra.Match3;

/// <summary>Frees a held tile once the view has had time to show its release.</summary>
sealed class TileRelease : PendingChange
{
    readonly Tile? tile;
    readonly Action<Tile> free;

    TileRelease(Tile? tile, Action<Tile> free)
    {
        this.tile = tile;
        this.free = free;
    }

    /// <param name="free">Lifts the restrictions on the tile.</param>
    public static void AfterDelay(Tile tile, Action<Tile> free, BoardState boardState) =>
        boardState.MakeAfterPause(boardState.Animation.BoardView.AnimationSettings.LockedTileUnfreezeTime, new TileRelease(tile, free));

    public override void Make(BoardState boardState)
    {
        if (tile is not null) free(tile);
    }

    public override PendingChange CopyFor(BoardCopy copy) => new TileRelease(copy.Of(tile), free);
}
