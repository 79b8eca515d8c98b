using System.Numerics;

namespace Engine;

/// <summary>
/// Text in its object's rectangle or, on a world object, in <see cref="Area"/> around its position. It is laid out when it is next
/// drawn or read; <see cref="LayOut"/> does so immediately.
/// </summary>
public sealed partial class Label : Visual, IResizeListener, ILayoutElement
{
    string text = "";
    FontAsset? font;
    TextMaterial? textMaterial;
    FontWeight weight = FontWeight.Bold;
    bool isItalic, hasTags = true, isUpperCase, isRightToLeft, fitsSize;
    float smallestSize = 26, letterSpacing, wordSpacing, lineSpacing, paragraphSpacing, fontSize = 36;
    TextAlignment alignment = TextAlignment.Center;
    VerticalTextAlignment verticalAlignment = VerticalTextAlignment.Middle;
    TextOverflow overflow;
    bool wraps = true;
    int page = 1;
    Vector2 area;

    /// <summary>Can contain tags: &lt;b&gt;, &lt;i&gt;, &lt;u&gt;, &lt;color=#RRGGBBAA&gt;, &lt;size=40&gt; or &lt;size=120%&gt;.</summary>
    public string Text { get => text; set => Shape(ref text, value ?? ""); }

    /// <summary>Null for the game's own typeface.</summary>
    public FontAsset? Font { get => font; set => Shape(ref font, value); }

    public FontWeight Weight { get => weight; set => Shape(ref weight, value); }

    public bool IsItalic { get => isItalic; set => Shape(ref isItalic, value); }

    /// <summary>If false, tags are shown as written.</summary>
    public bool HasTags { get => hasTags; set => Shape(ref hasTags, value); }

    public bool IsUpperCase { get => isUpperCase; set => Shape(ref isUpperCase, value); }

    public bool IsRightToLeft { get => isRightToLeft; set => Shape(ref isRightToLeft, value); }

    /// <summary>In units of the label's space. With <see cref="FitsSize"/>, this is the maximum size.</summary>
    public float FontSize { get => fontSize; set => Arrange(ref fontSize, value); }

    /// <summary>Shrinks letters, down to <see cref="SmallestSize"/>, until the text fits its rectangle.</summary>
    public bool FitsSize { get => fitsSize; set => Arrange(ref fitsSize, value); }

    public float SmallestSize { get => smallestSize; set => Arrange(ref smallestSize, value); }

    /// <summary>Added after each letter. All four spacings are hundredths of the font size.</summary>
    public float LetterSpacing { get => letterSpacing; set => Arrange(ref letterSpacing, value); }

    public float WordSpacing { get => wordSpacing; set => Arrange(ref wordSpacing, value); }

    public float LineSpacing { get => lineSpacing; set => Arrange(ref lineSpacing, value); }

    /// <summary>Added to the line spacing at line breaks in the text itself.</summary>
    public float ParagraphSpacing { get => paragraphSpacing; set => Arrange(ref paragraphSpacing, value); }

    public TextAlignment Alignment { get => alignment; set => Arrange(ref alignment, value); }

    public VerticalTextAlignment VerticalAlignment { get => verticalAlignment; set => Arrange(ref verticalAlignment, value); }

    public bool Wraps { get => wraps; set => Arrange(ref wraps, value); }

    public TextOverflow Overflow { get => overflow; set => Arrange(ref overflow, value); }

    /// <summary>Counted from 1, for <see cref="TextOverflow.Page"/>.</summary>
    public int Page { get => page; set => Arrange(ref page, value); }

    /// <summary>The size of the text's rectangle, on an object that has none itself. Zero means no limit.</summary>
    public Vector2 Area { get => area; set => Arrange(ref area, value); }

    /// <summary>Null draws plain letters.</summary>
    public TextMaterial? TextMaterial { get => textMaterial; set { textMaterial = value; isInkDue = true; } }

    /// <summary>Replaces the material's stroke colour; if the material has no stroke, adds one of the usual width.</summary>
    public Color StrokeColor = Color.Clear;

    /// <summary>The text's width and height when nothing limits it.</summary>
    public Vector2 PreferredSize => Measure(float.PositiveInfinity);

    /// <summary>The height that the text needs at a width.</summary>
    public float GetPreferredHeight(float width) => Measure(width).Y;

    /// <summary>The positions of the characters. The same object is reused for as long as the label exists.</summary>
    public TextLayout Layout { get { Settle(); return layout; } }

    /// <summary>The first character that doesn't fit the rectangle; −1 if all fit.</summary>
    public int FirstOverflowing => Layout.FirstOverflowing;

    /// <summary>Lays out the text now, and undoes any changes to its vertices.</summary>
    public TextLayout LayOut()
    {
        Settle();
        layout.ResetVertices(Color);
        isPushed = false;
        return layout;
    }

    /// <summary>Shows the vertices as they are now, until the text changes or <see cref="LayOut"/> undoes their changes.</summary>
    public void PushVertices()
    {
        Settle();
        isPushed = true;
    }

    void IResizeListener.OnRectResized() => isArrangingDue = true;

    void Shape<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        isShapingDue = true;
        Changed();
    }

    void Arrange<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        isArrangingDue = true;
        Changed();
    }

    /// <summary>A layout around this label may depend on its size.</summary>
    void Changed()
    {
        if (Object?.Rect is { } rect) Layouts.Request(rect);
    }

    protected internal override void OnEnable() => Changed();

    protected internal override void OnDisable() => Changed();

    LayoutWish ILayoutElement.GetWish(int axis) =>
        new(Min: 0, Preferred: axis == 0 ? PreferredSize.X : GetPreferredHeight(Object.Rect is { } rect ? rect.Size.X : area.X));

    static readonly List<TextLine> scratch = [];

    readonly TextLayout layout = new();
    ShapedText? shaped;
    bool isShapingDue = true, isArrangingDue = true, isTextNew = true, isPushed;

    /// <summary>Updates the layout, if anything has changed.</summary>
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
        // A reveal in progress keeps its letters hidden if only the rectangle has changed.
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
