namespace Veyra.Match3;

public class SpriteRenderer_TileViewData : SceneObject_TileViewData
{
    public SpriteRenderer? SpriteRenderer;
}
