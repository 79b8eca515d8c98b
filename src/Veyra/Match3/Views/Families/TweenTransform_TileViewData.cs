using System.Numerics;

namespace Veyra.Match3;

/// <summary>Where a tile is drawn, and what moves it. In units of the board's container: one per cell, with Y pointing up.</summary>
public class TweenTransform_TileViewData : TileViewData
{
    public Vector2 Position, Scale;

    /// <summary>Drives the view; inactive when nothing does.</summary>
    public Tween ActiveTween;

    /// <summary>Cancels hint and highlight animations, which nothing waits for.</summary>
    public CancellationTokenSource? LerpAnimationCancellationSource;

    /// <summary>A hint or highlight animation is running.</summary>
    public bool LerpAnimationActive;

    /// <summary>Whether interrupting the current movement takes the view to its end, instead of stopping it where it is.</summary>
    public bool CompleteLastTween;

    /// <summary>Units per second. It carries over from one fall step to the next.</summary>
    public float FallVelocity;

    public bool FallingDiagonally;

    /// <summary>Where the current fall step ends, and the unit vector from its start to there.</summary>
    public Vector2 FallPosition, ToFallPosition;

    /// <summary>The frame in which the last swap movement ended.</summary>
    public int LastTweenCompleteFrame;

    TaskCompletionSource? fallEnd;
    bool falling, destroyed;

    /// <summary>Whether the fall simulation moves the view.</summary>
    public bool Falling
    {
        get => falling;
        set
        {
            falling = value;
            if (!value) EndFall();
        }
    }

    /// <summary>The view is vanishing after a match or its destruction, and starts no other movement.</summary>
    public bool Destroyed
    {
        get => destroyed;
        set
        {
            destroyed = value;
            if (value) EndFall();
        }
    }

    /// <summary>
    /// Completes with the current fall step. The next tick of the same frame can start another, so that a column falls without
    /// pausing.
    /// </summary>
    public Task WaitFallEnd(CancellationToken cancel)
    {
        if (!falling || destroyed) return Task.CompletedTask;
        fallEnd ??= new();
        return fallEnd.Task.WaitAsync(cancel);
    }

    /// <summary>Stops whatever moves the view.</summary>
    /// <param name="forceKillTween">Leaves the view where it is, even if it would otherwise be taken to the end.</param>
    public void EndCurrentAnimation(bool forceKillTween)
    {
        bool completes = CompleteLastTween && !forceKillTween;
        if (Falling)
        {
            Falling = false;
            if (completes) Position = FallPosition;
        }
        LerpAnimationCancellationSource?.Cancel();
        var tween = ActiveTween;
        ActiveTween = default;
        if (completes) tween.Complete();
        else tween.Kill();
    }

    /// <summary>The token for hint animations; a new one after they were cancelled.</summary>
    public CancellationToken GetLerpToken()
    {
        if (LerpAnimationCancellationSource is null or { IsCancellationRequested: true }) LerpAnimationCancellationSource = new();
        return LerpAnimationCancellationSource.Token;
    }

    public Tween TweenPosition(Vector2 end, float seconds) => Tween.To(() => Position, value => Position = value, end, seconds);

    public Tween TweenScale(Vector2 end, float seconds) => Tween.To(() => Scale, value => Scale = value, end, seconds);

    // Callers continue after this frame's updates, when no views are being iterated.
    void EndFall()
    {
        if (fallEnd is not { } ended) return;
        fallEnd = null;
        MainThread.Post(() => ended.TrySetResult());
    }
}
