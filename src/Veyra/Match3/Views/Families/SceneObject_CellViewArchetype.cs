using Larkspur.Widgets;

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

public class SceneObject_CellViewData : CellViewData
{
    public SceneObject? SceneObject;
}

/// <summary>Shows each cell as a copy of an authored template.</summary>
public abstract class Template_CellViewArchetype<CellType, CellViewType> : SceneObject_CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : SceneObject_CellViewData, new()
{
    [Authored] SceneObject? template;

    SceneObjectRecycler? templateRecycler;

    public override void OnCellViewInit(Cell _cell, CellViewData _cellView, BoardController _boardController)
    {
        if (template == null) throw new InvalidOperationException($"No template has been set on {Name}");
        if (BoardContainer is { } container) templateRecycler = new(template, container);
    }

    protected override SceneObject GetSceneObject(CellType _cell, CellViewType _cellView, BoardController _boardController) =>
        Recycler.GetNew();

    protected override void DestroySceneObject(CellType _cell, CellViewType _cellView, BoardController _boardController)
    {
        Recycler.Release(_cellView.SceneObject);
        _cellView.SceneObject = null;
    }

    SceneObjectRecycler Recycler =>
        templateRecycler ?? throw new InvalidOperationException($"The template recycler of {Name} has not been created");
}
