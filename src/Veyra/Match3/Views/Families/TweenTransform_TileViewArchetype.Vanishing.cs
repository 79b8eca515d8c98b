using System.Numerics;

namespace Veyra.Match3;

// A tile shows its end once: whichever of a match and a destruction comes first.
partial class TweenTransform_TileViewArchetype<TileType, TileViewType>
{
    /// <summary>The tile vanishes, or flies to where the match leaves a new one behind.</summary>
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
        return Follow(tileView, tileView.TweenScale(Vector2.Zero, AnimationSettings.DestroyDuration).WithEase(AnimationSettings.DestroyedEasing)
            .WithManualSteps(unscaled: true), cancel);
    }
}
