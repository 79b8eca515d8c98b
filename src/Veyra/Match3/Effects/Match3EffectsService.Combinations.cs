using Larkspur.Utilities;
using Larkspur.Widgets;

namespace Veyra.Match3;

// The effects of two bombs merging, and of a rainbow bomb on its targets.
partial class Match3EffectsService
{
    /// <summary>How long a marker's last sparks keep flying, in seconds.</summary>
    const float MarkerFadeTime = 1;

    public async Task SpawnBoosterCombine(Bomb_Tile tileA, SceneObject_TileViewData tileAView, Bomb_Tile tileB,
        SceneObject_TileViewData tileBView, CancellationToken cancel)
    {
        var recycler = boosterCombineRecycler ?? throw new InvalidOperationException("boosterCombineRecycler is null");
        var effect = recycler.GetNew();
        var combination = effect.GetComponent<BoosterCombineEffect>()
            ?? throw new InvalidOperationException($"{effect.Name} is missing BoosterCombineEffect component");
        await combination.PlayBoosterCombine(tileA, tileAView, tileB, tileBView, cancel);
        recycler.Release(effect);
    }

    /// <summary>Marks a piece that is about to change.</summary>
    /// <param name="time">In seconds.</param>
    public async Task ShowRainbowReplaceMarker(Int2 position, float time, CancellationToken cancel)
    {
        if (Board is not { } board || rainbowReplaceRecycler is null) return;
        var marker = Burst(rainbowReplaceRecycler);
        try
        {
            marker.LocalPosition = board.BoardToLocalPosition(position);
            var light = marker.Object.GetComponentInChildren<ParticleSystem>();
            light?.SetEmission(true);
            await Wait.Seconds(time, cancel);
            if (marker.Object == null) return;
            light?.SetEmission(false);
            await Wait.Seconds(MarkerFadeTime, cancel);
        }
        finally { rainbowReplaceRecycler.Release(marker.Object); }
    }

    public void ShowRainbowTargetLine(Int2 position, Int2 targetPosition, CancellationToken cancel)
    {
        if (rainbowTargetLineRecycler is not null) ShowTargetLine(position, targetPosition, rainbowTargetLineRecycler, 0, cancel).Forget();
    }

    /// <summary>Draws a line of light from one square to another.</summary>
    /// <param name="delayBeforeDestroy">How long it stays, in seconds.</param>
    public async Task ShowTargetLine(Int2 position, Int2 targetPosition, SceneObjectRecycler targetLineRecycler,
        float delayBeforeDestroy, CancellationToken cancel)
    {
        if (Board is not { } board) return;
        var line = targetLineRecycler.GetNew();
        var trail = line.GetComponentInChildren<TrailRenderer>();
        line.Transform.LocalPosition = board.BoardToLocalPosition(position);
        trail?.Clear();
        try
        {
            await Wait.NextFrame(cancel);      // so that the trail begins here
            float seconds = ViewLibrary.AnimationSettings.RainbowComboReplaceTime * 2;
            await new TweenSequence()
                .Append(line.Transform.TweenPosition(board.BoardToLocalPosition(targetPosition), seconds))
                .AppendInterval(delayBeforeDestroy).Wait(cancel);
        }
        catch (OperationCanceledException) { }      // the level has ended
        ReleaseAfter(line, trail?.PointLifetime ?? 0, targetLineRecycler, cancel).Forget();
    }

    /// <summary>Lets a trail fade before its object returns to the pool.</summary>
    static async Task ReleaseAfter(SceneObject thing, float seconds, SceneObjectRecycler recycler, CancellationToken cancel)
    {
        try { await Wait.Seconds(seconds, cancel); }
        catch (OperationCanceledException) { }      // the level has ended
        recycler.Release(thing);
    }
}

/// <summary>
/// Two bombs fly together and merge. The animation is authored with the second bomb to the right of the first, and rotated to
/// match.
/// </summary>
public sealed class BoosterCombineEffect : BaseBehaviour
{
    [Authored] SpriteRenderer? boosterASpriteRenderer, boosterBSpriteRenderer, combinedSpriteRenderer;
    [Authored] string animatorStateName = "";
    [Authored] Animator? animator;

    public async Task PlayBoosterCombine(Bomb_Tile tileA, SceneObject_TileViewData tileAView, Bomb_Tile tileB,
        SceneObject_TileViewData tileBView, CancellationToken cancel)
    {
        var boosterA = Require(boosterASpriteRenderer, nameof(boosterASpriteRenderer));
        var boosterB = Require(boosterBSpriteRenderer, nameof(boosterBSpriteRenderer));
        var combined = Require(combinedSpriteRenderer, nameof(combinedSpriteRenderer));
        animator ??= GetComponent<Animator>() ?? throw new InvalidOperationException($"{Object.Name} is missing Animator component");
        if (tileAView.SceneObject is { IsDestroyed: false } viewA && tileBView.SceneObject is { IsDestroyed: false } viewB)
        {
            Place(viewA.Transform, viewB.Transform, boosterA, boosterB);
            boosterA.Sprite = PictureOf(viewA);
            boosterB.Sprite = PictureOf(viewB);
            bool showsB = tileB.BombType == BombType.Rainbow || (tileB.BombType == BombType.Homing && tileA.BombType != BombType.Rainbow);
            var shown = showsB ? boosterB : boosterA;
            (combined.Sprite, combined.FlipX, combined.FlipY) = (shown.Sprite, shown.FlipX, shown.FlipY);
            combined.Transform.LocalRotation = shown.Transform.LocalRotation;
        }
        await animator.WaitForEndAsync(Animator.Hash(animatorStateName), cancel);
    }

    /// <summary>Rotates the effect towards the second bomb, but keeps the pictures upright.</summary>
    void Place(Transform first, Transform second, SpriteRenderer boosterA, SpriteRenderer boosterB)
    {
        var way = second.Position - first.Position;
        bool isSideways = MathF.Abs(way.X) > MathF.Abs(way.Y), isMirrored = isSideways && way.X < 0;
        float turn = isSideways ? 0 : way.Y > 0 ? 90 : -90;
        Transform.Position = first.Position;
        Transform.LocalScale = new(isMirrored ? -1 : 1, 1, 1);
        Transform.LocalRotation = turn;
        foreach (var booster in (ReadOnlySpan<SpriteRenderer>)[boosterA, boosterB])
        {
            (booster.FlipX, booster.FlipY) = (isMirrored, false);
            booster.Transform.LocalRotation = -turn;
        }
    }

    static Sprite? PictureOf(SceneObject view) => view.GetComponentInChildren<SpriteRenderer>(includeInactive: true)?.Sprite;

    SpriteRenderer Require(SpriteRenderer? renderer, string name) =>
        renderer != null ? renderer : throw new InvalidOperationException($"{name} not set on {Object.Name}");
}
