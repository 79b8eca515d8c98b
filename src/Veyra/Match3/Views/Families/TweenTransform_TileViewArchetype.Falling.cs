using System.Numerics;
using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

partial class TweenTransform_TileViewArchetype<TileType, TileViewType>
{
    /// <summary>A longer step is a jump, not a fall.</summary>
    const float LongestFallStep = 2;

    /// <summary>A diagonal step takes as long as a straight one.</summary>
    const float DiagonalSpeed = 1.41421f;

    /// <summary>The landing effect grows from nothing to full strength between these impact speeds, in units per second.</summary>
    const float SoftestImpact = 2, HardestImpact = 10;

    const int SquishVibrato = 6;

    Task RunFallAnimation(TileType tile, TileViewType tileView, CancellationToken cancel)
    {
        if (BoardState is null || tileView.Destroyed) return Task.CompletedTask;
        tileView.EndCurrentAnimation(false);
        tileView.FallPosition = LocalPosition(tile.Position);
        var way = tileView.FallPosition - tileView.Position;
        if (way.Length() > LongestFallStep)
        {
            tileView.Position = tileView.FallPosition;
            return Task.CompletedTask;
        }
        tileView.Falling = true;
        tileView.ToFallPosition = way == Vector2.Zero ? way : Vector2.Normalize(way);
        tileView.FallingDiagonally = (way.Y != 0 && MathF.Abs(way.X) > 0.5f) || (way.X != 0 && MathF.Abs(way.Y) > 0.5f);
        EventManager.Fire(this, new TileFallEvent());
        return tileView.WaitFallEnd(cancel);
    }

    void MoveFalling(TileType tile, TileViewType tileView, BoardState board)
    {
        var settings = AnimationSettings;
        tileView.FallVelocity = MathF.Min(tileView.FallVelocity + settings.FallAcceleration * Clock.DeltaTime, settings.MaxFallSpeed);
        float distance = Vector2.Distance(tileView.Position, tileView.FallPosition);
        float step = Math.Clamp(FrameTravel(tileView), 0, 1);
        tileView.Position += tileView.ToFallPosition * step;
        if (distance <= step) SnapToFinalFallPosition(tile, tileView, board);
    }

    static float FrameTravel(TweenTransform_TileViewData tileView) =>
        (tileView.FallingDiagonally ? DiagonalSpeed : 1) * tileView.FallVelocity * Clock.DeltaTime;

    void SnapToFinalFallPosition(TileType tile, TileViewType tileView, BoardState board)
    {
        tileView.Falling = false;
        tileView.Position.X = tileView.FallPosition.X;
        if (!FallsOn(tile, board)) tileView.Position.Y = tileView.FallPosition.Y;
    }

    /// <summary>
    /// Whether there is room further down, with only falling tiles in between. The view then keeps its overshoot, so that a
    /// column falls without stopping at every row.
    /// </summary>
    static bool FallsOn(Tile tile, BoardState board)
    {
        var position = tile.Position;
        // No path is longer than the number of squares on the board, even if gravity leads in a circle.
        for (int i = 0; i < board.Tiles.Items.Length; i++)
        {
            if (board.Positioning.GetCellAtPosition(position, true, true) is not { } cell) return false;
            position = DirectionUtils.AddDirection(position, cell.Gravity);
            if (!board.Positioning.IsInsideBoard(position)) return false;
            if (board.Tiles[position] is null or { State: TileState.Matched or TileState.Destroyed })
                return board.Positioning.GetCellAtPosition(position, true, true) is not null;
            if (board.Tiles[position] is { State: not TileState.Falling }) return false;
        }
        return false;
    }

    async Task RunTileLandedAnimation(TileType tile, TileViewType tileView, CancellationToken cancel)
    {
        while (tileView.Falling)
        {
            await Wait.NextFrame(cancel);
            if (tileView.Destroyed) return;
        }
        float impact = Math.Clamp((tileView.FallVelocity - SoftestImpact) / (HardestImpact - SoftestImpact), 0, 1);
        tileView.FallVelocity = 0;
        tileView.Position = LocalPosition(tile.Position);
        var settings = AnimationSettings;
        float squish = settings.LandSquishStrength * impact, bounce = settings.LandBounceStrength * impact;
        if (squish != 0 || bounce != 0) Squash(tile, tileView, squish, bounce);
        EventManager.Fire(this, new TileLandedEvent());
    }

    /// <summary>A flattened tile also gets wider, and sinks enough to stay on the ground.</summary>
    void Squash(TileType tile, TileViewType tileView, float squish, float bounce)
    {
        var settings = AnimationSettings;
        var gravity = BoardState?.Positioning.GetCellAtPosition(tile.Position, true)?.Gravity ?? Direction.Down;
        var down = DirectionUtils.GetDirectionVector(gravity);
        var sequence = new TweenSequence();
        Vector2 punch = down.X == 0 ? new(squish, -squish) : new(-squish, squish);
        if (squish != 0)
            sequence.Insert(0, Tween.Punch(() => tileView.Scale, value => tileView.Scale = value, punch,
                settings.LandSquishDuration, SquishVibrato));
        if (bounce != 0)
        {
            var push = new Vector2(down.X, -down.Y) * bounce;
            sequence.Insert(0, Tween.Punch(() => tileView.Position, value => tileView.Position = value, push,
                settings.LandBounceDuration, settings.LandBounceVibrato, settings.LandBounceElasticity));
        }
        tileView.ActiveTween = sequence.OnComplete(() => tileView.Position = Round(tileView.Position));
        tileView.CompleteLastTween = true;
    }

    // Conveyor belts carry tiles along, and from one end of a belt to the other.

    Task RunShiftPositionAnimation(TileViewType tileView, Int2 target, CancellationToken cancel)
    {
        if (tileView.Destroyed) return Task.CompletedTask;
        EventManager.Fire(this, new TileShiftPositionEvent());
        tileView.EndCurrentAnimation(false);
        return Follow(tileView, tileView.TweenPosition(LocalPosition(target), AnimationSettings.ConveyorBeltMoveTime)
            .WithEase(ConveyorBelt_CellViewArchetype.MoveEase).WithManualSteps(), cancel);
    }

    Task RunConveyorTeleportAnimation(TileViewType tileView, Int2 target, CancellationToken cancel)
    {
        if (tileView.Destroyed) return Task.CompletedTask;
        EventManager.Fire(this, new TileConveyorTeleportEvent());
        tileView.EndCurrentAnimation(false);
        float half = AnimationSettings.ConveyorBeltMoveTime * 0.5f;
        Tween sequence = new TweenSequence()
            .Insert(0, tileView.TweenScale(Vector2.Zero, half).WithEase(Ease.InQuad))
            .InsertCallback(half, () => tileView.Position = LocalPosition(target))
            .Insert(half, tileView.TweenScale(Vector2.One, half).WithEase(Ease.OutQuad));
        return Follow(tileView, sequence.WithManualSteps(unscaled: true), cancel);
    }

    /// <summary>Lets a tween drive the view, which can't be removed before the tween has ended.</summary>
    static Task Follow(TileViewType tileView, Tween tween, CancellationToken cancel)
    {
        tileView.ViewState = ViewState.AnimatingPassive;
        void End() => tileView.ViewState = ViewState.AtRest;
        tileView.ActiveTween = tween.OnComplete(End).OnKill(End);
        tileView.CompleteLastTween = true;
        return tween.Wait(cancel);
    }

    async Task RunSpawnedAnimation(TileType tile, TileViewType tileView, CancellationToken cancel)
    {
        if (BoardState is null or { FirstTick: true }) return;
        EventManager.Fire(this, new TileSpawnedEvent());
        // A tile waiting behind a mask to fall in is invisible, so growing would only hold up its column.
        if (tileView.Position != LocalPosition(tile.Position)) return;
        tileView.Scale = Vector2.Zero;
        if (tile.TileArchetype.HasTag(TileTag.Bomb))
            await Wait.Milliseconds((int)(AnimationSettings.BoosterSpawnDelay * 1000), CancellationToken.None);
        if (tile.State == TileState.Destroyed) return;
        var tween = tileView.TweenScale(Vector2.One, AnimationSettings.SpawnDuration).WithEase(AnimationSettings.SpawnedEasing);
        tileView.ActiveTween = tween;
        await tween.Wait(cancel);
    }
}
