namespace Engine;

/// <summary>Clips everything below its object to its rectangle, both for drawing and for the pointer.</summary>
[NeedsRect]
public sealed class RectMask : Component, IPaintScope
{
    /// <summary>Moves the edges inwards; negative numbers outwards.</summary>
    public Borders Padding;

    public float CornerRadius;

    internal Rectangle Area => Object.Rect!.Rect.Inset(Padding.Left, Padding.Top, Padding.Right, Padding.Bottom);

    bool IPaintScope.BeginPaint(Painter painter)
    {
        var area = Area;
        if (area.IsEmpty) return false;
        painter.PushClip(area, CornerRadius);
        return true;
    }

    void IPaintScope.EndPaint(Painter painter) => painter.PopClip();
}
