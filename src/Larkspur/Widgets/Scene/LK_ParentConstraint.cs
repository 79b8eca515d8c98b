using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

/// <summary>Keeps its object between its parent and another one.</summary>
public sealed class LK_ParentConstraint : Component
{
    public bool isEnabled = true;

    /// <summary>0 stays with the parent, 1 goes all the way to the target.</summary>
    public float weight;

    public Transform? targetParent, parent, t;

    protected override void Update()
    {
        if (!isEnabled) return;
        t ??= Transform;
        parent ??= Transform.Parent;
        if (targetParent.OrNull() is not { } target || parent.OrNull() is not { } origin || t.OrNull() is not { } moved) return;
        float share = Math.Clamp(weight, 0, 1);
        var position = Vector3.Lerp(origin.Position, target.Position, share);
        var angles = Vector3.Lerp(origin.Angles, target.Angles, share);
        moved.Position = position;
        moved.Angles = angles;
    }
}
