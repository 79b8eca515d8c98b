using System.Numerics;
using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

// Conveyor belts carry tiles on, and from one of their ends to the other.
partial class TweenTransform_TileViewArchetype<TileType, TileViewType>
{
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

    /// <summary>Lets a tween drive the view, which can't go before it has ended.</summary>
    static Task Follow(TileViewType tileView, Tween tween, CancellationToken cancel)
    {
        tileView.ViewState = ViewState.AnimatingPassive;
        void End() => tileView.ViewState = ViewState.AtRest;
        tileView.ActiveTween = tween.OnComplete(End).OnKill(End);
        tileView.CompleteLastTween = true;
        return tween.Wait(cancel);
    }
}
