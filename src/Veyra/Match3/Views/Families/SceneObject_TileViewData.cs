namespace Veyra.Match3;

public class SceneObject_TileViewData : TweenTransform_TileViewData
{
    public SceneObject? SceneObject;

    /// <summary>The object goes back to its pool, instead of being destroyed.</summary>
    public bool Recycled;

    /// <summary>False once an effect has taken the object over: then it stays when the view goes.</summary>
    public bool AutoDestroy = true;

    public void PlaceSceneObject()
    {
        if (SceneObject == null) return;
        SceneObject.Transform.LocalPosition = new(Position, 0);
        SceneObject.Transform.LocalScale = new(Scale, 1);
    }
}
