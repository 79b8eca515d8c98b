using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>Shows each cell as one picture, which is chosen anew after every tick.</summary>
public abstract class Sprite_CellViewArchetype<CellType, CellViewType> : CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : SpriteRenderer_CellViewData, new()
{
    [Authored] SortingLayer sortingLayer = SortingLayer.Default;
    [Authored] int orderInLayer;

    protected int OrderInLayer => orderInLayer;

    /// <summary>Null shows nothing.</summary>
    protected abstract Sprite? GetSprite(CellType _cell, CellViewType _cellView, BoardController _boardController);

    protected abstract Color GetColour(CellType _cell, CellViewType _cellView, BoardController _boardController);

    public override Task RunCellAnimation(CellAnimationEvent _event, CellType _cell, CellViewType _cellView,
        BoardController _boardController, CancellationToken _cancel)
    {
        if (_event.Type == AnimationType.CellCollected)
        {
            EventManager.Fire(this, new CellCollectedEvent());
            SpawnGoalIconFlyout(_cell, _cellView, _boardController, _cancel);
        }
        return Task.CompletedTask;
    }

    protected override void OnCellCreated(CellType _cell, CellViewType _cellView, BoardController _boardController)
    {
        if (BoardUI is null || BoardContainer is not { } container)
        {
            EngineLog.Info("Cell being created but board UI or Board Container is null. Ignore this log if you just left m3.");
            return;
        }
        var shown = new SceneObject("Sprite Cell View", container.Object);
        var renderer = shown.AddComponent<SpriteRenderer>();
        renderer.Sprite = GetSprite(_cell, _cellView, _boardController);
        renderer.Color = GetColour(_cell, _cellView, _boardController);
        (renderer.SortingLayer, renderer.SortingOrder) = (sortingLayer, orderInLayer);
        shown.Transform.LocalPosition = BoardUI.BoardToLocalPosition(_cell.Position);
        (_cellView.SceneObject, _cellView.SpriteRenderer) = (shown, renderer);
    }

    protected override void OnCellTick(CellType _cell, CellViewType _cellView, BoardController _boardController)
    {
        if (_cellView.SceneObject == null || BoardUI is null) return;
        ShowSprite(_cell, _cellView, _boardController);
        _cellView.SceneObject.Transform.LocalPosition = BoardUI.BoardToLocalPosition(_cell.Position);
    }

    protected override void OnCellDamaged(CellType _cell, CellViewType _cellView, BoardController _boardController)
    {
        if (_cell.Health > 0 && _cell.CellArchetype.CollectGoalWhenDamaged)
            SpawnGoalIconFlyout(_cell, _cellView, _boardController, _boardController.BoardCancelTokenSource.Token);
        ShowSprite(_cell, _cellView, _boardController);
    }

    protected override void OnCellDestroyed(CellType _cell, CellViewType _cellView, BoardController _boardController)
    {
        var cancel = _boardController.BoardCancelTokenSource.Token;
        if (!cancel.IsCancellationRequested) SpawnGoalIconFlyout(_cell, _cellView, _boardController, cancel);
        if (_cellView.SceneObject != null) EngineObject.Destroy(_cellView.SceneObject);
        _cellView.SceneObject = null;
        _cellView.SpriteRenderer = null;
    }

    protected void SpawnGoalIconFlyout(CellType _cell, CellViewType _cellView, BoardController _boardController, CancellationToken _cancel)
    {
        if (_cellView.SpriteRenderer is { IsDestroyed: false } renderer)
            SpawnGoalIconFlyout(renderer.Sprite, renderer.Transform.Position, renderer.Transform.Rotation, _cell, _cellView,
                _boardController, _cancel);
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
