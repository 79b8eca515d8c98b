using System.Numerics;

namespace Veyra.Match3;

/// <summary>A collectable from under a carpet: it shrinks to one square, its cover peels off, and it flies to its goal.</summary>
public sealed class HiddenCollectable_CellViewArchetype : SizeSprite_CellViewArchetype
{
    const float ShrinkTime = 0.25f, TurnTime = 0.5f;

    static readonly int peelStateId = Animator.Hash("Peel");

    /// <summary>Has an animator with the state "Peel".</summary>
    [Authored] SceneObject? transitionEffectTemplate;

    public override void OnCellViewInit(Cell cell, CellViewData cellView, BoardController boardController)
    {
        base.OnCellViewInit(cell, cellView, boardController);
        if (transitionEffectTemplate == null) throw new InvalidOperationException($"No transition effect template has been set on {Name}");
    }

    protected override void OnCellDestroyed(Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController) =>
        Collect(cell, cellView, boardController, boardController.BoardCancelTokenSource.Token).Forget();

    async Task Collect(Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController, CancellationToken cancel)
    {
        SceneObject? effect = null;
        cellView.ViewState = ViewState.AnimatingPassive;
        try
        {
            var place = cellView.SceneObject.OrNull()?.Transform.Position ?? default;
            if (cell.Size != Int2.One && cellView.SceneObject is { IsDestroyed: false } large)
                await ShrinkToOneSquare(large.Transform, cell.Size, cancel);
            if (cellView.SceneObject is { IsDestroyed: false, Transform.Parent: { } parent } shown && !cancel.IsCancellationRequested)
            {
                effect = transitionEffectTemplate!.Instantiate(parent.Object);
                effect.Transform.Position = shown.Transform.Position = place;
                await Peel(effect, shown, IsUpright(cell.Size), cancel);
            }
            if (!cancel.IsCancellationRequested) SpawnGoalIconFlyout(cell, cellView, boardController, cancel);
        }
        catch (OperationCanceledException) { }      // the level has ended
        finally
        {
            if (effect != null) EngineObject.Destroy(effect);
            if (cellView.SceneObject != null) EngineObject.Destroy(cellView.SceneObject);
            (cellView.SceneObject, cellView.SpriteRenderer) = (null, null);
            cellView.ViewState = ViewState.AtRest;
        }
    }

    /// <summary>Its position is the lower left square, so it moves there as it shrinks.</summary>
    static Task ShrinkToOneSquare(Transform large, Int2 size, CancellationToken cancel)
    {
        var end = new Vector3(1f / size.X, 1f / size.Y, 1);
        return new TweenSequence()
            .Insert(0, large.TweenScale(end, ShrinkTime).WithEase(Ease.InOutQuad))
            .Insert(0, large.TweenLocalPosition(large.LocalPosition - (Vector3.One - end) / 2, ShrinkTime).WithEase(Ease.InOutQuad))
            .Wait(cancel);
    }

    static async Task Peel(SceneObject effect, SceneObject shown, bool isUpright, CancellationToken cancel)
    {
        effect.Transform.Rotation = shown.Transform.Rotation = isUpright ? 90 : 0;
        shown.SetActive(false);
        await Wait.NextFrame(cancel);
        var peeling = effect.GetComponentInChildren<Animator>().WaitForEndAsync(peelStateId, cancel);
        if (isUpright)
        {
            var turning = effect.Transform;
            await Tween.To(() => turning.LocalRotation, value => turning.LocalRotation = value, 0, TurnTime)
                .WithOwner(effect).WithEase(Ease.InOutQuad).Wait(cancel);
        }
        await peeling;
    }

    /// <summary>These are drawn upright, and lie down when collected.</summary>
    static bool IsUpright(Int2 size) => size == new Int2(2, 3) || size == new Int2(1, 2);
}
