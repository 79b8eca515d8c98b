namespace Veyra.Match3;

public class SceneObject_CellViewData : CellViewData
{
    public SceneObject? SceneObject;
}
