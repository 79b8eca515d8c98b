using Engine;

namespace Larkspur.Widgets;

/// <summary>One ready-made effect.</summary>
public sealed class FXPoolObject
{
    public FXPoolObject(SceneObject gameObj)
    {
        this.gameObj = gameObj;
        trans = gameObj.Transform;
        pfx = gameObj.GetComponent<ParticleSystem>();
        fxTransformFollow = gameObj.AddComponent<FxTransformFollow>();
    }

    public SceneObject gameObj { get; }
    public Transform trans { get; }
    public ParticleSystem? pfx { get; }
    public FxTransformFollow fxTransformFollow { get; }

    public bool isPFX => pfx is not null;
}
