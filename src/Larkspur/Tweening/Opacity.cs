using Engine;

namespace Larkspur.Tweening;

/// <summary>An object's opacity: that of its canvas group, or else of its image, or else of its sprite.</summary>
readonly struct Opacity
{
    readonly CanvasGroup? group;
    readonly Visual? visual;

    Opacity(CanvasGroup? group, Visual? visual)
    {
        this.group = group;
        this.visual = visual;
    }

    /// <summary>Null when the object has nothing to fade.</summary>
    public static Opacity? Of(SceneObject target)
    {
        if (target.GetComponent<CanvasGroup>() is { } group) return new(group, null);
        Visual? visual = target.GetComponent<Image>();
        visual ??= target.GetComponent<SpriteRenderer>();
        return visual is null ? null : new(null, visual);
    }

    public float Value
    {
        get => group?.Alpha ?? visual!.Color.a;
        set
        {
            if (group is not null) group.Alpha = value;
            else visual!.Color = visual.Color.WithAlpha(value);
        }
    }
}
