using System.Numerics;

namespace Engine;

/// <summary>Keeps a rectangle's aspect ratio at any size.</summary>
[NeedsRect]
public sealed class AspectRatioFitter : Component, ILayoutFitter, IResizeListener
{
    float ratio = 1;
    AspectMode mode;

    /// <summary>Width divided by height.</summary>
    public float Ratio
    {
        get => ratio;
        set { ratio = Math.Max(value, 0.001f); RequestLayout(); }
    }

    public AspectMode Mode
    {
        get => mode;
        set { mode = value; RequestLayout(); }
    }

    public float? FittedSize(int axis)
    {
        var rect = Object.Rect!;
        if (mode == AspectMode.WidthControlsHeight) return axis == 1 ? rect.Size.X / ratio : null;
        // Widths are determined first, so a height that a layout sets later in the same pass takes effect one pass late.
        if (mode == AspectMode.HeightControlsWidth) return axis == 0 ? rect.Size.Y * ratio : null;
        if (mode == AspectMode.None || rect.Parent is not RectTransform parent) return null;
        bool isWide = parent.Size.X > parent.Size.Y * ratio;
        bool followsHeight = isWide == (mode == AspectMode.FitInParent);
        var size = followsHeight ? new Vector2(parent.Size.Y * ratio, parent.Size.Y) : new(parent.Size.X, parent.Size.X / ratio);
        return size[axis];
    }

    public void FitSelf(int axis)
    {
        if (FittedSize(axis) is { } size) Object.Rect!.SetSize(axis, size);
    }

    protected internal override void OnEnable()
    {
        // Only a stretched rectangle hears when its parent changes.
        if (mode is AspectMode.FitInParent or AspectMode.CoverParent && Object.Rect is { } rect) rect.Fill();
        RequestLayout();
    }

    void IResizeListener.OnRectResized()
    {
        if (!Layouts.IsArranging) RequestLayout();
    }

    void RequestLayout()
    {
        if (Object is { } holder && holder.Rect is { } rect) Layouts.Request(rect);
    }
}

/// <summary>
/// How a rectangle keeps its aspect ratio: its height follows its width or vice versa, or it fits into or covers its parent.
/// </summary>
public enum AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, CoverParent }
