using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>Shows each cell as one scene object, which the view supplies.</summary>
public abstract class SceneObject_CellViewArchetype<CellType, CellViewType> : CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : SceneObject_CellViewData, new()
{
    protected abstract SceneObject GetSceneObject(CellType cell, CellViewType cellView, BoardController boardController);

    protected abstract void DestroySceneObject(CellType cell, CellViewType cellView, BoardController boardController);

    protected override void OnCellCreated(CellType cell, CellViewType cellView, BoardController boardController)
    {
        var board = RequireBoardUI();
        if (BoardContainer is null) return;
        cellView.SceneObject = GetSceneObject(cell, cellView, boardController);
        cellView.SceneObject.Transform.LocalPosition = board.BoardToLocalPosition(cell.Position);
    }

    protected override void OnCellDestroyed(CellType cell, CellViewType cellView, BoardController boardController) =>
        DestroySceneObject(cell, cellView, boardController);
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

    public override void OnCellViewInit(Cell cell, CellViewData cellView, BoardController boardController)
    {
        if (template == null) throw new InvalidOperationException($"No template has been set on {Name}");
        if (BoardContainer is { } container) templateRecycler = new(template, container);
    }

    protected override SceneObject GetSceneObject(CellType cell, CellViewType cellView, BoardController boardController) =>
        Recycler.GetNew();

    protected override void DestroySceneObject(CellType cell, CellViewType cellView, BoardController boardController)
    {
        Recycler.Release(cellView.SceneObject);
        cellView.SceneObject = null;
    }

    SceneObjectRecycler Recycler =>
        templateRecycler ?? throw new InvalidOperationException($"The template recycler of {Name} has not been created");
}
