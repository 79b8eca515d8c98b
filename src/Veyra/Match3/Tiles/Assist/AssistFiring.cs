namespace Veyra.Match3;

/// <summary>The end of an assist tile: it sends its strikes out and leaves.</summary>
/// <param name="targets">Reserved on the board, one for each strike.</param>
sealed class AssistFiring(Assist_Tile tile, List<HomingTarget> targets) : PendingChange
{
    public override void Make(BoardState _boardState)
    {
        foreach (var target in targets)
            _boardState.MakeAfter(new(AnimationType.AssistTileTarget, tile, null, target.TargetPos), new AssistStrike(target, AssistStrike.Hold(target, _boardState)));
        tile.DestroyTile(_boardState);
        tile.AnnounceCleared(_boardState);
    }

    public override PendingChange CopyFor(BoardCopy _copy) =>
        new AssistFiring(_copy.OfDeparted(tile), targets.ConvertAll(target => _copy.Of(target)));
}
