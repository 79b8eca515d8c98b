namespace Veyra.Match3;

public class SpriteRenderer_CellViewData : SceneObject_CellViewData
{
    public SpriteRenderer? SpriteRenderer;
    public Tween ActiveTween;
}
