using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>What holds a tile, in one or two layers. Each breaks with an animation and sends an icon to its goal.</summary>
/// <remarks>
/// The template's first child carries the animator. Its second child is the second layer, its third marks where icons set off.
/// </remarks>
public sealed class Lock_CellViewArchetype : Template_CellViewArchetype<Lock_Cell, SceneObject_CellViewData>
{
    /// <summary>Icons of locks set off larger than others.</summary>
    const float IconScale = 1.2f;

    /// <summary>Names of parameters, and of the states to which they lead.</summary>
    static readonly int unlock1PropId = Animator.Hash("Unlock 1"), unlock2PropId = Animator.Hash("Unlock 2");

    [Authored] Sprite? goalIcon;

    protected override void OnCellCreated(Lock_Cell _cell, SceneObject_CellViewData _cellView, BoardController _boardController)
    {
        base.OnCellCreated(_cell, _cellView, _boardController);
        if (_cellView.SceneObject is not { Transform.ChildCount: > 0 } shown
            || shown.Transform.GetChild(0) is not { ChildCount: > 1 } layers)
            return;
        if (layers.GetChild(1).Object.GetComponent<SpriteRenderer>() is { } secondLayer) secondLayer.Enabled = _cell.Health > 1;
    }

    public override async Task RunCellAnimation(CellAnimationEvent _event, Lock_Cell _cell, SceneObject_CellViewData _cellView,
        BoardController _boardController, CancellationToken _cancel)
    {
        var start = _cellView.SceneObject is { IsDestroyed: false } shown ? shown.Transform.GetChild(0).GetChild(2).Position : default;
        // Asked for at once: with the last lock a section ends, and its goals answer no more.
        var target = _boardController.Goals.FindOpenTarget(goal => goal.GetTarget(_cell));
        switch (_event.Type)
        {
            case AnimationType.CellDestroyed:
                _cellView.ViewState = ViewState.AnimatingPassive;
                try { await Unlock(unlock1PropId, _cellView, _cancel); }
                finally { _cellView.ViewState = ViewState.AtRest; }
                break;
            case AnimationType.LockDamaged:
                EventManager.Fire(this, new LockDamagedEvent());
                await Unlock(unlock2PropId, _cellView, _cancel);
                break;
            default: return;
        }
        if (goalIcon == null) throw new InvalidOperationException($"goalIcon has not been set on {Name}");
        if (target is not null)
            Service.Get<Match3EffectsService>().SpawnGoalIconFlyout(
                goalIcon, new(start.X, start.Y), new(IconScale), 0, target, _cancel).Forget();
    }

    static async Task Unlock(int name, SceneObject_CellViewData cellView, CancellationToken cancel)
    {
        if (GetLockAnimator(cellView) is not { } animator) return;
        animator.SetBool(name, true);
        await animator.WaitForEndAsync(name, cancel);
    }

    static Animator? GetLockAnimator(SceneObject_CellViewData _cellView) =>
        _cellView.SceneObject is { IsDestroyed: false, Transform.ChildCount: > 0 } shown
            ? shown.Transform.GetChild(0).Object.GetComponent<Animator>()
            : null;
}
