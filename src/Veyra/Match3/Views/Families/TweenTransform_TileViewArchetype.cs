using System.Numerics;

namespace Veyra.Match3;

/// <summary>
/// Moves tiles: each keeps its drawn place and size in its record, and views that derive from this one put their objects there
/// once a frame.
/// </summary>
public abstract partial class TweenTransform_TileViewArchetype<TileType, TileViewType> : TileViewArchetype<TileType, TileViewType>
    where TileType : Tile where TileViewType : TweenTransform_TileViewData, new()
{
    /// <summary>After a swap the board gets so many frames to move the tile, or to take it back.</summary>
    const int FramesBeforeRest = 3;

    protected override Task RunTileAnimation(TileAnimationEvent _event, TileType _tile, TileViewType _tileView, BoardController _boardController, CancellationToken _cancel)
    {
        if (BoardUI is null) return Task.CompletedTask;
        return _event.Type switch
        {
            AnimationType.TileFall => RunFallAnimation(_tile, _tileView, _cancel),
            AnimationType.TileLanded => RunTileLandedAnimation(_tile, _tileView, _cancel),
            AnimationType.TileMatched => RunMatchedAnimation(_event, _tileView, _cancel),
            AnimationType.TileSpawned => RunSpawnedAnimation(_tile, _tileView, _cancel),
            AnimationType.TileDestroyed => RunDestroyedAnimation(_tileView, _cancel),
            AnimationType.TileShiftPosition => RunShiftPositionAnimation(_tileView, _event.TargetPos, _cancel),
            AnimationType.TileConveyorTeleport => RunConveyorTeleportAnimation(_tileView, _event.TargetPos, _cancel),
            _ => Task.CompletedTask,
        };
    }

    protected override void OnTileCreated(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        RequireBoardUI();
        PositionTileView(_tile, _tileView, _boardController.BoardState);
        _tileView.Scale = Vector2.One;
        if (_tile.State == TileState.Falling) _tileView.FallVelocity = AnimationSettings.SpawnFallVelocity;
    }

    protected override void OnTileDestroyed(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        base.OnTileDestroyed(_tile, _tileView, _boardController);
        _tileView.Falling = false;
        _tileView.LerpAnimationCancellationSource?.Cancel();
        var tween = _tileView.ActiveTween;
        _tileView.ActiveTween = default;
        tween.Kill();
    }

    protected override void OnTileUpdate(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        if (_tileView.Falling)
        {
            MoveFalling(_tile, _tileView, _boardController.BoardState);
            return;
        }
        if (_tileView.ActiveTween.IsActive || _tile.State == TileState.Falling || _tileView.LerpAnimationActive) return;
        if (_tileView.ViewState == ViewState.AtRest && Clock.Frame - _tileView.LastTweenCompleteFrame >= FramesBeforeRest
            && _tile.State is not (TileState.Matched or TileState.Destroyed))
            _tileView.Position = LocalPosition(_tile.Position);
        _tileView.Position = Round(_tileView.Position);
    }

    protected override void OnTileSwapped(TileType _tile, Int2 _swapPosition, TileViewType _tileView, BoardController _boardController)
    {
        RequireBoardUI();
        _tileView.EndCurrentAnimation(false);
        _tileView.ViewState = ViewState.AnimatingActive;
        void End()
        {
            _tileView.ViewState = ViewState.AtRest;
            _tileView.LastTweenCompleteFrame = Clock.Frame;
        }
        // The tile's own square means that the swap was refused.
        float seconds = _swapPosition == _tile.Position ? AnimationSettings.SwapBackTime : AnimationSettings.SwapTime;
        _tileView.ActiveTween = _tileView.TweenPosition(LocalPosition(_swapPosition), seconds)
            .WithEase(_tile.State == TileState.Falling ? Ease.Linear : Ease.OutQuad)
            .WithManualSteps(unscaled: true).OnComplete(End).OnKill(End);
        _tileView.CompleteLastTween = true;
    }

    public override void OnTileShuffled(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        RequireBoardUI();
        var target = LocalPosition(_tile.Position);
        if (Vector2.DistanceSquared(_tileView.Position, target) < 9.9999994e-11f) return;
        float seconds = AnimationSettings.ShuffleTime, half = seconds * 0.5f;
        var before = _tileView.ActiveTween;
        _tileView.ActiveTween = default;
        before.Kill();
        _tileView.LerpAnimationCancellationSource?.Cancel();
        _tileView.ViewState = ViewState.AnimatingActive;
        void End() => _tileView.ViewState = ViewState.AtRest;
        Tween sequence = new TweenSequence()
            .Append(_tileView.TweenPosition(target, seconds))
            .Insert(0, _tileView.TweenScale(new(1.3f), half).WithEase(Ease.OutQuad))
            .Insert(half, _tileView.TweenScale(Vector2.One, half).WithEase(Ease.InQuad));
        _tileView.ActiveTween = sequence.WithManualSteps(unscaled: true).OnComplete(End).OnKill(End);
        _tileView.CompleteLastTween = true;
    }

    protected Vector2 LocalPosition(Int2 _position) => new(_position.X, -_position.Y);

    static Vector2 Round(Vector2 position) => new(MathF.Round(position.X), MathF.Round(position.Y));

    /// <summary>Places a new view: beyond the edge of the board, behind a mask, where its tile falls in from there.</summary>
    void PositionTileView(TileType tile, TileViewType tileView, BoardState board)
    {
        var entry = board.Positioning.GetNegativeTileFallDownPosition(tile.Position);
        bool fallsIn = !tile.PreventFallSpawn && !board.FirstTick && !board.Positioning.CellExistsAtPosition(entry) && !IsWallBetween(tile.Position, entry, board);
        tileView.Position = LocalPosition(fallsIn ? entry : tile.Position);
    }

    // One of the two may lie outside the board, where there are no walls.
    static bool IsWallBetween(Int2 position, Int2 entry, BoardState board)
    {
        var at = new Int2(Math.Min(position.X, entry.X), Math.Min(position.Y, entry.Y));
        var walls = position.X == entry.X ? board.HorizontalWalls : board.VerticalWalls;
        return walls.Contains(at) && walls[at];
    }
}
