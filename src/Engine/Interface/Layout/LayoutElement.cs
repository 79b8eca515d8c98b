namespace Engine;

/// <summary>Sets a rectangle's layout sizes by hand, or excludes it from its parent's layout. Negative sizes are ignored.</summary>
[NeedsRect]
public sealed class LayoutElement : Component, ILayoutElement
{
    float minWidth = -1, minHeight = -1, preferredWidth = -1, preferredHeight = -1, flexibleWidth = -1, flexibleHeight = -1;
    bool ignoresLayout;

    public bool IgnoresLayout { get => ignoresLayout; set => Change(ref ignoresLayout, value); }
    public float MinWidth { get => minWidth; set => Change(ref minWidth, value); }
    public float MinHeight { get => minHeight; set => Change(ref minHeight, value); }
    public float PreferredWidth { get => preferredWidth; set => Change(ref preferredWidth, value); }
    public float PreferredHeight { get => preferredHeight; set => Change(ref preferredHeight, value); }
    public float FlexibleWidth { get => flexibleWidth; set => Change(ref flexibleWidth, value); }
    public float FlexibleHeight { get => flexibleHeight; set => Change(ref flexibleHeight, value); }

    public int LayoutPriority => 1;

    public LayoutWish GetWish(int axis) =>
        axis == 0 ? new(minWidth, preferredWidth, flexibleWidth) : new(minHeight, preferredHeight, flexibleHeight);

    protected internal override void OnEnable() => RequestLayout();

    protected internal override void OnDisable() => RequestLayout();

    void Change<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value)) return;
        field = value;
        RequestLayout();
    }

    void RequestLayout()
    {
        if (Object is { } holder && holder.Rect is { } rect) Layouts.Request(rect);
    }
}

/// <summary>
/// A component that knows the size its rectangle should have: text, pictures, groups. When that changes, it calls
/// <see cref="Layouts.Request"/>.
/// </summary>
public interface ILayoutElement
{
    /// <param name="axis">0 for width, 1 for height. Widths are settled first, so text can give the height for its width.</param>
    LayoutWish GetWish(int axis);

    /// <summary>If several components on an object have a wish, the highest priority wins.</summary>
    int LayoutPriority => 0;
}

/// <summary>The size a rectangle would like to have along one axis. Negative numbers mean no preference.</summary>
/// <param name="Flexible">Its share of the leftover space, relative to its siblings.</param>
public readonly record struct LayoutWish(float Min = -1, float Preferred = -1, float Flexible = -1)
{
    /// <summary>A rectangle's wish, combined from all its components. The preferred size is never below the minimum.</summary>
    public static LayoutWish Of(RectTransform rect, int axis)
    {
        float min = 0, preferred = 0, flexible = 0;
        int minFrom = int.MinValue, preferredFrom = int.MinValue, flexibleFrom = int.MinValue;
        var components = rect.Object.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not ILayoutElement element || !components[i].IsActiveAndEnabled) continue;
            var wish = element.GetWish(axis);
            int priority = element.LayoutPriority;
            Take(wish.Min, priority, ref min, ref minFrom);
            Take(wish.Preferred, priority, ref preferred, ref preferredFrom);
            Take(wish.Flexible, priority, ref flexible, ref flexibleFrom);
        }
        return new(min, Math.Max(min, preferred), flexible);
    }

    static void Take(float value, int priority, ref float best, ref int bestFrom)
    {
        if (value < 0 || priority < bestFrom) return;
        best = priority > bestFrom ? value : Math.Max(best, value);
        bestFrom = priority;
    }
}
