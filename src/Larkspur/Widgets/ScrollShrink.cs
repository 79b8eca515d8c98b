using Engine;

namespace Larkspur.Widgets;

/// <summary>Makes the entries of a scroll view smaller towards its ends.</summary>
public sealed class ScrollShrink : Component
{
    static readonly int offTrigger = Animator.Hash("Off");

    [Authored] Directions direction;
    [Authored] Animator? leftArrowAnim, rightArrowAnim;

    /// <summary>How far from an end an entry begins to shrink.</summary>
    [Authored] float edgeShrinkProximity = 100;

    [Authored] float minScale, maxScale = 1;

    RectTransform? content, viewport;
    List<ScrollShrinkItem> scrollItems = [];

    protected override void Awake() => Initialize();

    protected override void OnEnable() =>
        scrollItems = content?.Object.GetComponentsInChildren<ScrollShrinkItem>(includeInactive: true) ?? [];

    public void Initialize()
    {
        var view = GetComponent<ScrollView>()
            ?? throw new InvalidOperationException($"\"{Name}\" has no scroll view whose entries could shrink.");
        content = view.Content;
        viewport = view.Viewport ?? Object.Rect!;
        if (direction == Directions.Horizontal)
        {
            content.Pivot = content.Pivot with { X = 0 };
            viewport.Pivot = viewport.Pivot with { X = 0.5f };
        }
        else
        {
            content.Pivot = content.Pivot with { Y = 1 };
            viewport.Pivot = viewport.Pivot with { Y = 0.5f };
        }
        scrollItems = content.Object.GetComponentsInChildren<ScrollShrinkItem>(includeInactive: true);
    }

    protected override void Update()
    {
        if (content is null || viewport is null) return;
        int axis = direction == Directions.Horizontal ? 0 : 1;
        float half = viewport.Size[axis] / 2;
        foreach (var item in scrollItems)
        {
            if (item == null || item.Rect is not { } rect) continue;
            float place = rect.AnchoredPosition[axis] + content.AnchoredPosition[axis];
            float toEnd = Math.Clamp(MathF.Min(half + place, half - place), 0, edgeShrinkProximity);
            float scale = edgeShrinkProximity > 0 ? toEnd / edgeShrinkProximity : 1;
            item.SetScale(Math.Clamp(scale, minScale, maxScale));
        }
        leftArrowAnim.OrNull()?.SetTrigger(offTrigger);
        rightArrowAnim.OrNull()?.SetTrigger(offTrigger);
    }

    public enum Directions { Horizontal, Vertical }
}

/// <summary>A list entry that gets smaller towards the list's ends.</summary>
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
