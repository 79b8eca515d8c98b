namespace Veyra.Match3;

/// <summary>Shows each cell as one scene object, which the view supplies.</summary>
public abstract class SceneObject_CellViewArchetype<CellType, CellViewType> : CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : SceneObject_CellViewData, new()
{
    protected abstract SceneObject GetSceneObject(CellType _cell, CellViewType _cellView, BoardController _boardController);

    protected abstract void DestroySceneObject(CellType _cell, CellViewType _cellView, BoardController _boardController);

    protected override void OnCellCreated(CellType _cell, CellViewType _cellView, BoardController _boardController)
    {
        var board = RequireBoardUI();
        if (BoardContainer is null) return;
        _cellView.SceneObject = GetSceneObject(_cell, _cellView, _boardController);
        _cellView.SceneObject.Transform.LocalPosition = board.BoardToLocalPosition(_cell.Position);
    }

    protected override void OnCellDestroyed(CellType _cell, CellViewType _cellView, BoardController _boardController) =>
        DestroySceneObject(_cell, _cellView, _boardController);
}
