using Engine;

namespace Larkspur.Widgets;

/// <summary>An entry of a list that grows smaller towards the list's ends.</summary>
public sealed class ScrollShrinkItem : Component
{
    static readonly int scaleParameter = Animator.Hash("Scale");

    [Authored] Animator? anim;

    public RectTransform? Rect => Object.Rect;

    public void SetScale(float scale)
    {
        if (!Object.ActiveInHierarchy) return;
        if (anim != null) anim.SetFloat(scaleParameter, scale);
        else Transform.LocalScale = new(scale);
    }
}
