using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>A lock on a tile, with one or two layers. Each layer breaks with an animation and sends an icon to its goal.</summary>
/// <remarks>
/// The template's first child has the animator. That child's second child is the second layer, and its third marks where icons
/// start.
/// </remarks>
public sealed class Lock_CellViewArchetype : Template_CellViewArchetype<Lock_Cell, SceneObject_CellViewData>
{
    /// <summary>Lock icons start larger than others.</summary>
    const float IconScale = 1.2f;

    /// <summary>Names of the parameters, and also of the states that they lead to.</summary>
    static readonly int unlock1PropId = Animator.Hash("Unlock 1"), unlock2PropId = Animator.Hash("Unlock 2");

    [Authored] Sprite? goalIcon;

    protected override void OnCellCreated(Lock_Cell cell, SceneObject_CellViewData cellView, BoardController boardController)
    {
        base.OnCellCreated(cell, cellView, boardController);
        if (cellView.SceneObject is not { Transform.ChildCount: > 0 } shown
            || shown.Transform.GetChild(0) is not { ChildCount: > 1 } layers)
            return;
        if (layers.GetChild(1).Object.GetComponent<SpriteRenderer>() is { } secondLayer) secondLayer.Enabled = cell.Health > 1;
    }

    public override async Task RunCellAnimation(CellAnimationEvent e, Lock_Cell cell, SceneObject_CellViewData cellView,
        BoardController boardController, CancellationToken cancel)
    {
        var start = cellView.SceneObject is { IsDestroyed: false } shown ? shown.Transform.GetChild(0).GetChild(2).Position : default;
        // Looked up at once: the last lock ends a section, after which its goals no longer respond.
        var target = boardController.Goals.FindOpenTarget(goal => goal.GetTarget(cell));
        switch (e.Type)
        {
            case AnimationType.CellDestroyed:
                cellView.ViewState = ViewState.AnimatingPassive;
                try { await Unlock(unlock1PropId, cellView, cancel); }
                finally { cellView.ViewState = ViewState.AtRest; }
                break;
            case AnimationType.LockDamaged:
                EventManager.Fire(this, new LockDamagedEvent());
                await Unlock(unlock2PropId, cellView, cancel);
                break;
            default: return;
        }
        if (goalIcon == null) throw new InvalidOperationException($"goalIcon has not been set on {Name}");
        if (target is not null)
            Service.Get<Match3EffectsService>().SpawnGoalIconFlyout(
                goalIcon, new(start.X, start.Y), new(IconScale), 0, target, cancel).Forget();
    }

    static async Task Unlock(int name, SceneObject_CellViewData cellView, CancellationToken cancel)
    {
        if (GetLockAnimator(cellView) is not { } animator) return;
        animator.SetBool(name, true);
        await animator.WaitForEndAsync(name, cancel);
    }

    static Animator? GetLockAnimator(SceneObject_CellViewData cellView) =>
        cellView.SceneObject is { IsDestroyed: false, Transform.ChildCount: > 0 } shown
            ? shown.Transform.GetChild(0).Object.GetComponent<Animator>()
            : null;
}
