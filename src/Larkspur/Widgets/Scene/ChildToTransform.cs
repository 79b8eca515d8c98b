using Engine;

namespace Larkspur.Widgets;

/// <summary>Moves its object below another when it appears.</summary>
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
