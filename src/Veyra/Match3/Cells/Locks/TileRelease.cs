namespace Veyra.Match3;

/// <summary>Lets tiles go once the view has shown how what held them opens.</summary>
static class TileRelease
{
    /// <summary>Waits as long as the view takes, which holds the board from rest; not at all where nobody looks.</summary>
    /// <param name="free">Gives the tile back what it could not do.</param>
    public static void AfterDelay(Tile tile, Action<Tile> free, BoardState boardState)
    {
        var animation = boardState.Animation;
        var shown = boardState.FiresEvents ? animation.WaitDelay(animation.BoardView.AnimationSettings.LockedTileUnfreezeTime) : Task.CompletedTask;
        if (shown.IsCompleted) free(tile);
        else FreeAfter(shown, tile, free, boardState).Forget();
    }

    static async Task FreeAfter(Task shown, Tile tile, Action<Tile> free, BoardState boardState)
    {
        await shown;
        free(tile);
        // The tile may match or fall now.
        boardState.ForceBoardTickBeforeRest();
    }
}
