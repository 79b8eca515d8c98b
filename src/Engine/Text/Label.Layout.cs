using System.Numerics;

namespace Engine;

public sealed partial class Label
{
    static readonly List<TextLine> scratch = [];

    readonly TextLayout layout = new();
    ShapedText? shaped;
    bool isShapingDue = true, isArrangingDue = true, isTextNew = true, isPushed;

    /// <summary>Brings the layout up to date. Does nothing when nothing changed.</summary>
    void Settle()
    {
        if (!isShapingDue && !isArrangingDue) return;
        var current = ShapeNow();
        var rect = CurrentArea;
        isArrangingDue = false;
        var format = Format;
        if (fitsSize && rect is { Width: > 0, Height: > 0 })
            format = format with { FontSize = TextLayout.FitSize(current, format, rect, smallestSize, fontSize, scratch) };
        layout.Arrange(current, format, rect);
        // A reveal that is under way keeps its letters hidden when only the rectangle changed.
        layout.ResetVertices(Color, keepsAlpha: isPushed && !isTextNew);
        if (isTextNew) isTextNew = isPushed = false;
        isInkDue = true;
    }

    ShapedText ShapeNow()
    {
        if (!isShapingDue && shaped != null) return shaped;
        isShapingDue = false;
        isArrangingDue = isTextNew = true;
        return shaped = new(new(text, hasTags, isUpperCase), font, weight, isItalic, isRightToLeft);
    }

    Vector2 Measure(float width)
    {
        var (across, up) = TextLayout.BreakLines(ShapeNow(), Format, width, scratch);
        return new(across, up);
    }

    TextFormat Format =>
        new(fontSize, alignment, verticalAlignment, wraps, overflow, page, letterSpacing, wordSpacing, lineSpacing, paragraphSpacing);

    Rectangle CurrentArea => Object.Rect is { } own ? own.Rect : Rectangle.Around(Vector2.Zero, area);
}
