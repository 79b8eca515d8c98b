namespace Veyra.Match3;

public class Animator_TileViewData : SceneObject_TileViewData
{
    public Animator? Animator;
}
