using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

/// <summary>Makes its object a child of another one when it appears.</summary>
public sealed class ChildToTransform : Component
{
    public bool maintainOffset;
    public Transform targetParent = null!;

    protected override void Awake()
    {
        Transform.SetParent(targetParent, keepWorldPlacement: maintainOffset);
        if (!maintainOffset) Transform.LocalPosition = default;
    }
}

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

/// <summary>Makes a picture that was drawn for one screen size cover any other.</summary>
public sealed class ScaleFillScreen : Component
{
    /// <summary>Hides the seam that rounding may leave at an edge.</summary>
    const float Margin = 0.01f;

    /// <summary>The screen size, in pixels, that the picture was drawn for, and the number of pixels per unit.</summary>
    public Vector2 ReferenceResolution;
    public float ReferencePixelsPerInch;

    protected override void OnEnable()
    {
        if (Camera.Main is not { } camera) return;
        float height = 2 * camera.OrthographicSize, width = height * Screen.Aspect;
        var own = ReferenceResolution / ReferencePixelsPerInch;
        Transform.LocalScale = new(MathF.Max(width / own.X, height / own.Y) + Margin);
    }
}
