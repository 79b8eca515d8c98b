using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>Shows each cell as one picture, which is updated after every tick.</summary>
public abstract class Sprite_CellViewArchetype<CellType, CellViewType> : CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : SpriteRenderer_CellViewData, new()
{
    [Authored] SortingLayer sortingLayer = SortingLayer.Default;
    [Authored] int orderInLayer;

    protected int OrderInLayer => orderInLayer;

    /// <summary>Null shows nothing.</summary>
    protected abstract Sprite? GetSprite(CellType cell, CellViewType cellView, BoardController boardController);

    protected abstract Color GetColour(CellType cell, CellViewType cellView, BoardController boardController);

    public override Task RunCellAnimation(CellAnimationEvent e, CellType cell, CellViewType cellView,
        BoardController boardController, CancellationToken cancel)
    {
        if (e.Type == AnimationType.CellCollected)
        {
            EventManager.Fire(this, new CellCollectedEvent());
            SpawnGoalIconFlyout(cell, cellView, boardController, cancel);
        }
        return Task.CompletedTask;
    }

    protected override void OnCellCreated(CellType cell, CellViewType cellView, BoardController boardController)
    {
        if (BoardUI is null || BoardContainer is not { } container)
        {
            EngineLog.Info("Cell being created but board UI or Board Container is null. Ignore this log if you just left m3.");
            return;
        }
        var shown = new SceneObject("Sprite Cell View", container.Object);
        var renderer = shown.AddComponent<SpriteRenderer>();
        renderer.Sprite = GetSprite(cell, cellView, boardController);
        renderer.Color = GetColour(cell, cellView, boardController);
        (renderer.SortingLayer, renderer.SortingOrder) = (sortingLayer, orderInLayer);
        shown.Transform.LocalPosition = BoardUI.BoardToLocalPosition(cell.Position);
        (cellView.SceneObject, cellView.SpriteRenderer) = (shown, renderer);
    }

    protected override void OnCellTick(CellType cell, CellViewType cellView, BoardController boardController)
    {
        if (cellView.SceneObject == null || BoardUI is null) return;
        ShowSprite(cell, cellView, boardController);
        cellView.SceneObject.Transform.LocalPosition = BoardUI.BoardToLocalPosition(cell.Position);
    }

    protected override void OnCellDamaged(CellType cell, CellViewType cellView, BoardController boardController)
    {
        if (cell.Health > 0 && cell.CellArchetype.CollectGoalWhenDamaged)
            SpawnGoalIconFlyout(cell, cellView, boardController, boardController.BoardCancelTokenSource.Token);
        ShowSprite(cell, cellView, boardController);
    }

    protected override void OnCellDestroyed(CellType cell, CellViewType cellView, BoardController boardController)
    {
        var cancel = boardController.BoardCancelTokenSource.Token;
        if (!cancel.IsCancellationRequested) SpawnGoalIconFlyout(cell, cellView, boardController, cancel);
        if (cellView.SceneObject != null) EngineObject.Destroy(cellView.SceneObject);
        cellView.SceneObject = null;
        cellView.SpriteRenderer = null;
    }

    protected void SpawnGoalIconFlyout(CellType cell, CellViewType cellView, BoardController boardController, CancellationToken cancel)
    {
        if (cellView.SpriteRenderer is { IsDestroyed: false } renderer)
            SpawnGoalIconFlyout(renderer.Sprite, renderer.Transform.Position, renderer.Transform.Rotation, cell, cellView,
                boardController, cancel);
    }

    void ShowSprite(CellType cell, CellViewType cellView, BoardController boardController)
    {
        if (cellView.SpriteRenderer != null) cellView.SpriteRenderer.Sprite = GetSprite(cell, cellView, boardController);
    }
}

public class SpriteRenderer_CellViewData : SceneObject_CellViewData
{
    public SpriteRenderer? SpriteRenderer;
    public Tween ActiveTween;
}
