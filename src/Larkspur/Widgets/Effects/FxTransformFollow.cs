using Engine;

namespace Larkspur.Widgets;

/// <summary>Stays where another object is, turned as that is.</summary>
public sealed class FxTransformFollow : Component
{
    Transform? followTarget;

    public void SetTarget(Transform? target) => followTarget = target;

    protected override void LateUpdate()
    {
        if (followTarget.OrNull() is not { } target) return;
        Transform.Position = target.Position;
        Transform.Angles = target.Angles;
    }
}
