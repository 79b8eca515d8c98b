using System.Numerics;

namespace Veyra.Match3;

/// <summary>
/// Moves tiles. Each tile's visible position and size are in its view data, and subclasses move their objects there every frame.
/// </summary>
public abstract partial class TweenTransform_TileViewArchetype<TileType, TileViewType> : TileViewArchetype<TileType, TileViewType>
    where TileType : Tile where TileViewType : TweenTransform_TileViewData, new()
{
    /// <summary>How many frames the board has after a swap to move the tile, or to undo the swap.</summary>
    const int FramesBeforeRest = 3;

    protected override Task RunTileAnimation(TileAnimationEvent e, TileType tile, TileViewType tileView,
        BoardController boardController, CancellationToken cancel)
    {
        if (BoardUI is null) return Task.CompletedTask;
        return e.Type switch
        {
            AnimationType.TileFall => RunFallAnimation(tile, tileView, cancel),
            AnimationType.TileLanded => RunTileLandedAnimation(tile, tileView, cancel),
            AnimationType.TileMatched => RunMatchedAnimation(e, tileView, cancel),
            AnimationType.TileSpawned => RunSpawnedAnimation(tile, tileView, cancel),
            AnimationType.TileDestroyed => RunDestroyedAnimation(tileView, cancel),
            AnimationType.TileShiftPosition => RunShiftPositionAnimation(tileView, e.TargetPos, cancel),
            AnimationType.TileConveyorTeleport => RunConveyorTeleportAnimation(tileView, e.TargetPos, cancel),
            _ => Task.CompletedTask,
        };
    }

    protected override void OnTileCreated(TileType tile, TileViewType tileView, BoardController boardController)
    {
        RequireBoardUI();
        PositionTileView(tile, tileView, boardController.BoardState);
        tileView.Scale = Vector2.One;
        if (tile.State == TileState.Falling) tileView.FallVelocity = AnimationSettings.SpawnFallVelocity;
    }

    protected override void OnTileDestroyed(TileType tile, TileViewType tileView, BoardController boardController)
    {
        base.OnTileDestroyed(tile, tileView, boardController);
        tileView.Falling = false;
        tileView.LerpAnimationCancellationSource?.Cancel();
        var tween = tileView.ActiveTween;
        tileView.ActiveTween = default;
        tween.Kill();
    }

    protected override void OnTileUpdate(TileType tile, TileViewType tileView, BoardController boardController)
    {
        if (tileView.Falling)
        {
            MoveFalling(tile, tileView, boardController.BoardState);
            return;
        }
        if (tileView.ActiveTween.IsActive || tile.State == TileState.Falling || tileView.LerpAnimationActive) return;
        if (tileView.ViewState == ViewState.AtRest && Clock.Frame - tileView.LastTweenCompleteFrame >= FramesBeforeRest
            && tile.State is not (TileState.Matched or TileState.Destroyed))
            tileView.Position = LocalPosition(tile.Position);
        tileView.Position = Round(tileView.Position);
    }

    protected override void OnTileSwapped(TileType tile, Int2 swapPosition, TileViewType tileView, BoardController boardController)
    {
        RequireBoardUI();
        tileView.EndCurrentAnimation(false);
        tileView.ViewState = ViewState.AnimatingActive;
        void End()
        {
            tileView.ViewState = ViewState.AtRest;
            tileView.LastTweenCompleteFrame = Clock.Frame;
        }
        // The tile's own square means that the swap was rejected.
        float seconds = swapPosition == tile.Position ? AnimationSettings.SwapBackTime : AnimationSettings.SwapTime;
        tileView.ActiveTween = tileView.TweenPosition(LocalPosition(swapPosition), seconds)
            .WithEase(tile.State == TileState.Falling ? Ease.Linear : Ease.OutQuad)
            .WithManualSteps(unscaled: true).OnComplete(End).OnKill(End);
        tileView.CompleteLastTween = true;
    }

    public override void OnTileShuffled(TileType tile, TileViewType tileView, BoardController boardController)
    {
        RequireBoardUI();
        var target = LocalPosition(tile.Position);
        if (Vector2.DistanceSquared(tileView.Position, target) < 9.9999994e-11f) return;
        float seconds = AnimationSettings.ShuffleTime, half = seconds * 0.5f;
        var before = tileView.ActiveTween;
        tileView.ActiveTween = default;
        before.Kill();
        tileView.LerpAnimationCancellationSource?.Cancel();
        tileView.ViewState = ViewState.AnimatingActive;
        void End() => tileView.ViewState = ViewState.AtRest;
        Tween sequence = new TweenSequence()
            .Append(tileView.TweenPosition(target, seconds))
            .Insert(0, tileView.TweenScale(new(1.3f), half).WithEase(Ease.OutQuad))
            .Insert(half, tileView.TweenScale(Vector2.One, half).WithEase(Ease.InQuad));
        tileView.ActiveTween = sequence.WithManualSteps(unscaled: true).OnComplete(End).OnKill(End);
        tileView.CompleteLastTween = true;
    }

    protected Vector2 LocalPosition(Int2 position) => new(position.X, -position.Y);

    static Vector2 Round(Vector2 position) => new(MathF.Round(position.X), MathF.Round(position.Y));

    /// <summary>Positions a new view. If its tile falls in from outside the board, the view starts there, behind a mask.</summary>
    void PositionTileView(TileType tile, TileViewType tileView, BoardState board)
    {
        var entry = board.Positioning.GetNegativeTileFallDownPosition(tile.Position);
        bool fallsIn = !tile.PreventFallSpawn && !board.FirstTick && !board.Positioning.CellExistsAtPosition(entry)
            && !IsWallBetween(tile.Position, entry, board);
        tileView.Position = LocalPosition(fallsIn ? entry : tile.Position);
    }

    // One of the two may lie outside the board, where there are no walls.
    static bool IsWallBetween(Int2 position, Int2 entry, BoardState board)
    {
        var at = new Int2(Math.Min(position.X, entry.X), Math.Min(position.Y, entry.Y));
        var walls = position.X == entry.X ? board.HorizontalWalls : board.VerticalWalls;
        return walls.Contains(at) && walls[at];
    }

    // Hints move a tile frame by frame. Nothing waits for them, and any other movement ends them.

    /// <summary>How far a tile leans towards the square that it should go to.</summary>
    const float HintDistance = 0.5f;

    /// <summary>How large a tile grows if it should be tapped.</summary>
    const float HintScale = 1.6f;

    public override void OnTileHint(TileType tile, TileViewType tileView, Int2 hintMovePosition, BoardController boardController,
        AnimationSettings settings)
    {
        RequireBoardUI();
        var cancel = tileView.GetLerpToken();
        if (hintMovePosition == tile.Position) PulseAsync(tileView, settings, cancel).Forget();
        else NudgeAsync(tileView, LocalPosition(hintMovePosition), settings, cancel).Forget();
    }

    public override void OnTileHintGroup(TileType tile, StandardColour_TileViewData tileView, AnimationSettings settings)
    {
        if (tileView.ShadowHighlightDisplay != null) DisplayHighlightAnimation(tile, tileView, settings, tileView.GetLerpToken()).Forget();
    }

    static async Task NudgeAsync(TileViewType tileView, Vector2 target, AnimationSettings settings, CancellationToken cancel)
    {
        var start = tileView.Position;
        var way = target - start;
        if (way != Vector2.Zero) way = Vector2.Normalize(way) * HintDistance;
        await PlayHint(tileView, settings, cancel, amount => tileView.Position = start + way * Math.Clamp(amount, 0, 1));
    }

    static async Task PulseAsync(TileViewType tileView, AnimationSettings settings, CancellationToken cancel)
    {
        await PlayHint(tileView, settings, cancel, amount => tileView.Scale = new(1 + (HintScale - 1) * Math.Clamp(amount, 0, 1)));
        // Even if it was cancelled, unless the tile is vanishing.
        if (!tileView.Destroyed) tileView.Scale = Vector2.One;
    }

    static async Task PlayHint(TileViewType tileView, AnimationSettings settings, CancellationToken cancel, Action<float> show)
    {
        tileView.LerpAnimationActive = true;
        for (float timer = 0; timer < settings.AIHintAnimationTime && !cancel.IsCancellationRequested; timer += Clock.DeltaTime)
        {
            show(settings.HintAnimationCurve.Evaluate(timer / settings.AIHintAnimationTime));
            await Wait.NextFrame();
        }
        tileView.LerpAnimationActive = false;
    }

    /// <summary>Highlights a tile of the hinted match. A tile held by the player isn't animated, and stays lit.</summary>
    async Task DisplayHighlightAnimation(TileType tile, StandardColour_TileViewData tileView, AnimationSettings settings,
        CancellationToken cancel)
    {
        var display = tileView.ShadowHighlightDisplay
            ?? throw new InvalidOperationException(
                $"{tile.TileId} is missing its shadow highlight display. All standard colour tiles should have one.");
        float progress = 0;
        tileView.LerpAnimationActive = true;
        for (float timer = 0; timer < settings.AIHintAnimationTime && !cancel.IsCancellationRequested;)
        {
            bool isSelected = IsSelected(tile);
            if (!isSelected && display != null) display.SetHighlightAmount(settings.HintAnimationCurve.Evaluate(progress));
            await Wait.NextFrame();
            timer += Clock.DeltaTime;
            if (!isSelected) progress = Math.Clamp(timer / settings.AIHintAnimationTime, 0, 1);
        }
        tileView.LerpAnimationActive = false;
        if (display == null) return;
        if (IsSelected(tile)) display.SetHighlightAmount(1);
        else display.SetHighlightActive(false);
    }

    bool IsSelected(TileType tile) => BoardUI is { } board && (board.TouchDownCell ?? board.SelectedCell) == tile.Position;

    // A tile that survives a hit is squashed for a moment.

    const float HitSquash = 0.14f, HitTime = 0.26f;

    /// <summary>Nothing waits for it, and a moving tile isn't interrupted.</summary>
    protected static void ShowHit(TileViewType tileView)
    {
        if (tileView.Destroyed || tileView.Falling || tileView.ActiveTween.IsActive) return;
        tileView.ActiveTween = Tween.Punch(() => tileView.Scale, value => tileView.Scale = value, new Vector2(HitSquash, -HitSquash),
            HitTime, SquishVibrato);
        tileView.CompleteLastTween = true;
    }

    // A tile has only one ending: its match or its destruction, whichever comes first.

    /// <summary>The tile vanishes, or flies to where the match creates a new one.</summary>
    Task RunMatchedAnimation(TileAnimationEvent request, TileViewType tileView, CancellationToken cancel)
    {
        if (tileView.Destroyed) return Task.CompletedTask;
        tileView.Destroyed = true;
        tileView.EndCurrentAnimation(false);
        var tween = request.TargetPos.X < 0
            ? tileView.TweenScale(Vector2.Zero, AnimationSettings.MatchedDuration).WithEase(AnimationSettings.DestroyedEasing)
            : tileView.TweenPosition(LocalPosition(request.TargetPos), AnimationSettings.TileMergeDuration).WithEase(Ease.InQuad);
        return Follow(tileView, tween.WithManualSteps(unscaled: true), cancel);
    }

    Task RunDestroyedAnimation(TileViewType tileView, CancellationToken cancel)
    {
        if (tileView.Destroyed) return Task.CompletedTask;
        tileView.Destroyed = true;
        tileView.EndCurrentAnimation(true);
        var shrinking = tileView.TweenScale(Vector2.Zero, AnimationSettings.DestroyDuration).WithEase(AnimationSettings.DestroyedEasing);
        return Follow(tileView, shrinking.WithManualSteps(unscaled: true), cancel);
    }
}
