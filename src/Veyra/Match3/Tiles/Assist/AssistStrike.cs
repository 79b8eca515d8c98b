namespace Veyra.Match3;

/// <summary>Hits one target of an assist tile.</summary>
/// <param name="held">What stands there and waits for the strike.</param>
sealed class AssistStrike(HomingTarget target, Tile? held) : PendingChange
{
    const TileHold Waiting = TileHold.Frozen | TileHold.Unmatchable;

    public static Tile? Hold(HomingTarget target, BoardState boardState)
    {
        var tile = boardState.Tiles[target.TargetPos];
        tile?.Hold(Waiting);
        return tile;
    }

    public override void Make(BoardState _boardState)
    {
        held?.Release(Waiting);
        try { _boardState.Damage(target.TargetPos, 1); }
        finally { _boardState.ReleaseHomingTarget(target); }
    }

    public override PendingChange CopyFor(BoardCopy _copy) => new AssistStrike(_copy.Of(target), _copy.Of(held));
}
