namespace Engine;

/// <summary>Sets by hand what a rectangle would like to measure, or takes it out of its parent's layout. Negative: no opinion.</summary>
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

    public LayoutWish GetWish(int axis) => axis == 0 ? new(minWidth, preferredWidth, flexibleWidth) : new(minHeight, preferredHeight, flexibleHeight);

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
