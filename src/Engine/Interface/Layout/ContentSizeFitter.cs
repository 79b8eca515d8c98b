namespace Engine;

/// <summary>Sizes a rectangle to fit its own text, picture or layout group.</summary>
[NeedsRect]
public sealed class ContentSizeFitter : Component, ILayoutFitter, IResizeListener
{
    SizeFit horizontal, vertical;

    public SizeFit Horizontal
    {
        get => horizontal;
        set { horizontal = value; RequestLayout(); }
    }

    public SizeFit Vertical
    {
        get => vertical;
        set { vertical = value; RequestLayout(); }
    }

    public float? FittedSize(int axis) => (axis == 0 ? horizontal : vertical) switch
    {
        SizeFit.Min => LayoutWish.Of(Object.Rect!, axis).Min,
        SizeFit.Preferred => LayoutWish.Of(Object.Rect!, axis).Preferred,
        _ => null,
    };

    public void FitSelf(int axis)
    {
        if (FittedSize(axis) is { } size) Object.Rect!.SetSize(axis, size);
    }

    protected internal override void OnEnable() => RequestLayout();

    void IResizeListener.OnRectResized()
    {
        if (!Layouts.IsArranging) RequestLayout();
    }

    void RequestLayout()
    {
        if (Object is { } holder && holder.Rect is { } rect) Layouts.Request(rect);
    }
}

/// <summary>What determines a container's size: nothing, its content's minimum size, or its preferred size.</summary>
public enum SizeFit { None, Min, Preferred }
