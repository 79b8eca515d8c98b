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

    /// <summary>Between these speeds of impact, in units per second, the landing grows from nothing to its full strength.</summary>
    const float SoftestImpact = 2, HardestImpact = 10;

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
    /// Whether the tile below is about to make room. Then the view keeps what it has travelled too far, so that a column falls
    /// without stopping at every row.
    /// </summary>
    bool FallsOn(Tile tile, BoardState board)
    {
        if (NextBelow(tile, board) is not { } below) return false;
        if (IsFree(board, below)) return true;
        var first = board.Tiles[below]!;
        if (ViewOf(first) is { Falling: false }) return false;
        // Without a cell under it, the tile below ends its fall there.
        if (FallCellAt(first.Position, board) is not { } cell) return false;
        var second = DirectionUtils.AddDirection(first.Position, cell.Gravity);
        if (!board.Positioning.IsInsideBoard(second) || IsFree(board, second)) return true;
        return ViewOf(board.Tiles[second]!) is not { } view
            || (view.Falling && Vector2.Distance(view.Position, view.FallPosition) > FrameTravel(view));
    }

    static Int2? NextBelow(Tile tile, BoardState board) =>
        FallCellAt(tile.Position, board) is { } cell && DirectionUtils.AddDirection(tile.Position, cell.Gravity) is var below && board.Positioning.IsInsideBoard(below) ? below : null;

    static Cell? FallCellAt(Int2 position, BoardState board) => board.Positioning.GetCellAtPosition(position, true, true);

    static bool IsFree(BoardState board, Int2 position) => board.Tiles[position] is null or { State: TileState.Matched or TileState.Destroyed };

    TweenTransform_TileViewData? ViewOf(Tile tile) => BoardUI?.GetTileViewData(tile, false) as TweenTransform_TileViewData;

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

    /// <summary>What gets flatter gets wider as well, and sinks so far that it stays on its ground.</summary>
    void Squash(TileType tile, TileViewType tileView, float squish, float bounce)
    {
        var settings = AnimationSettings;
        var gravity = BoardState?.Positioning.GetCellAtPosition(tile.Position, true)?.Gravity ?? Direction.Down;
        var down = DirectionUtils.GetDirectionVector(gravity);
        var sequence = new TweenSequence();
        if (squish != 0)
            sequence.Insert(0, Tween.Punch(() => tileView.Scale, value => tileView.Scale = value, down.X == 0 ? new(squish, -squish) : new(-squish, squish),
                settings.LandSquishDuration, SquishVibrato));
        if (bounce != 0)
            sequence.Insert(0, Tween.Punch(() => tileView.Position, value => tileView.Position = value, new Vector2(down.X, -down.Y) * bounce,
                settings.LandBounceDuration, settings.LandBounceVibrato, settings.LandBounceElasticity));
        tileView.ActiveTween = sequence.OnComplete(() => tileView.Position = Round(tileView.Position));
        tileView.CompleteLastTween = true;
    }

    const int SquishVibrato = 6;
}
