using System.Numerics;
using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

partial class TweenTransform_TileViewArchetype<TileType, TileViewType>
{
    async Task RunSpawnedAnimation(TileType tile, TileViewType tileView, CancellationToken cancel)
    {
        if (BoardState is null or { FirstTick: true }) return;
        EventManager.Fire(this, new TileSpawnedEvent());
        // Whoever waits behind a mask to fall in has nobody to grow for, and would only hold up its column.
        if (tileView.Position != LocalPosition(tile.Position)) return;
        tileView.Scale = Vector2.Zero;
        if (tile.TileArchetype.HasTag(TileTag.Bomb)) await Wait.Milliseconds((int)(AnimationSettings.BoosterSpawnDelay * 1000), CancellationToken.None);
        if (tile.State == TileState.Destroyed) return;
        var tween = tileView.TweenScale(Vector2.One, AnimationSettings.SpawnDuration).WithEase(AnimationSettings.SpawnedEasing);
        tileView.ActiveTween = tween;
        await tween.Wait(cancel);
    }
}
