namespace Engine;

/// <summary>Arranges the active children of its object. Its own parent's layout is told the size they need.</summary>
[NeedsRect]
public abstract class LayoutGroup : Component, ILayoutElement, IResizeListener
{
    // Left, top, right and bottom.
    Borders padding;
    ChildAlignment childAlignment;
    private protected readonly List<RectTransform> Placed = [];

    /// <summary>Space between the group's edges and its children.</summary>
    public Borders Padding { get => padding; set => Change(ref padding, value); }

    public ChildAlignment ChildAlignment
    {
        get => childAlignment;
        set { if (childAlignment != value) { childAlignment = value; RequestLayout(); } }
    }

    public abstract LayoutWish GetWish(int axis);

    internal abstract void Arrange(int axis);

    protected internal override void OnEnable() => RequestLayout();

    protected internal override void OnDisable()
    {
        // The parent's layout may change without this group.
        if (Object.Rect?.Parent is RectTransform parent) Layouts.Request(parent);
    }

    void IResizeListener.OnRectResized()
    {
        if (!Layouts.IsArranging) RequestLayout();
    }

    private protected void Change<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value)) return;
        field = value;
        RequestLayout();
    }

    private protected void RequestLayout()
    {
        if (Object is { } holder && holder.Rect is { } rect) Layouts.Request(rect);
    }

    private protected RectTransform OwnRect =>
        Object.Rect ?? throw new InvalidOperationException($"\"{Object.Name}\" has a {GetType().Name} but no rectangle.");

    /// <summary>Fills <see cref="Placed"/> with the children that take part, in sibling order.</summary>
    private protected void Gather()
    {
        Placed.Clear();
        var own = OwnRect;
        for (int i = 0; i < own.ChildCount; i++)
            if (own.GetChild(i) is RectTransform child && child.Object.ActiveSelf
                && child.Object.GetComponent<LayoutElement>() is not { IgnoresLayout: true, Enabled: true })
                Placed.Add(child);
    }

    private protected float PaddingAlong(int axis) => axis == 0 ? padding.Left + padding.Right : padding.Top + padding.Bottom;

    private protected float PaddingBefore(int axis) => axis == 0 ? padding.Left : padding.Top;

    /// <summary>The fraction of the spare space that goes before the children: 0, 0.5 or 1.</summary>
    private protected float AlignmentShare(int axis) => (axis == 0 ? (int)childAlignment % 3 : (int)childAlignment / 3) * 0.5f;

    /// <summary>Where the first child starts if all of them together take <paramref name="needed"/>, from the left or upper edge.</summary>
    private protected float StartOf(int axis, float needed) =>
        PaddingBefore(axis) + (OwnRect.Size[axis] - PaddingAlong(axis) - needed) * AlignmentShare(axis);

    /// <summary>The size of a child that keeps its own, or will get one from its content.</summary>
    private protected static float OwnSize(RectTransform child, int axis)
    {
        var components = child.Object.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is ILayoutFitter fitter && components[i].IsActiveAndEnabled && fitter.FittedSize(axis) is { } fitted)
                return fitted;
        return child.Size[axis];
    }
}

/// <summary>Where a layout group puts its children if there is space to spare.</summary>
public enum ChildAlignment { UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight }
