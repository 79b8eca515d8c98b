using System.Numerics;

namespace Veyra.Match3;

/// <summary>Where a tile is drawn, and what moves it. In units of the board's container: one for each cell, y upwards.</summary>
public class TweenTransform_TileViewData : TileViewData
{
    public Vector2 Position, Scale;

    /// <summary>Drives the view; inactive when nothing does.</summary>
    public Tween ActiveTween;

    /// <summary>Stops the hint and highlight movements, which nobody waits for.</summary>
    public CancellationTokenSource? LerpAnimationCancellationSource;

    /// <summary>A hint or highlight movement is running.</summary>
    public bool LerpAnimationActive;

    /// <summary>Whatever ends the present movement takes the view to its end, instead of stopping it where it is.</summary>
    public bool CompleteLastTween;

    /// <summary>Units per second. It carries over from one fall step to the next.</summary>
    public float FallVelocity;

    public bool FallingDiagonally;

    /// <summary>Where the present fall step ends, and the unit vector towards it from where it began.</summary>
    public Vector2 FallPosition, ToFallPosition;

    /// <summary>The frame in which the last swap movement ended.</summary>
    public int LastTweenCompleteFrame;

    TaskCompletionSource? fallEnd;
    bool falling, destroyed;

    /// <summary>The fall simulation moves the view.</summary>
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
    /// Ends with the present fall step. The next tick of the same frame can start another, so that a column falls without a halt.
    /// </summary>
    public Task WaitFallEnd(CancellationToken cancel)
    {
        if (!falling || destroyed) return Task.CompletedTask;
        fallEnd ??= new();
        return fallEnd.Task.WaitAsync(cancel);
    }

    /// <summary>Stops whatever moves the view.</summary>
    /// <param name="forceKillTween">Leaves it where it is, even if it would go to the end.</param>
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

    /// <summary>The token of the hint movements; a new one after they were stopped.</summary>
    public CancellationToken GetLerpToken()
    {
        if (LerpAnimationCancellationSource is null or { IsCancellationRequested: true }) LerpAnimationCancellationSource = new();
        return LerpAnimationCancellationSource.Token;
    }

    public Tween TweenPosition(Vector2 end, float seconds) => Tween.To(() => Position, value => Position = value, end, seconds);

    public Tween TweenScale(Vector2 end, float seconds) => Tween.To(() => Scale, value => Scale = value, end, seconds);

    // Whoever waits goes on after the updates of this frame, when no view is being looked at.
    void EndFall()
    {
        if (fallEnd is not { } ended) return;
        fallEnd = null;
        MainThread.Post(() => ended.TrySetResult());
    }
}
