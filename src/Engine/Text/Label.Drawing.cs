using SkiaSharp;

namespace Engine;

public sealed partial class Label
{
    const float UsualStrokeWidth = 0.2f;

    static readonly SKPaint fill = new() { IsAntialias = true };
    static readonly SKPaint stroke = new()
    {
        IsAntialias = true,
        Style = SKPaintStyle.Stroke,
        StrokeJoin = SKStrokeJoin.Round,
        StrokeCap = SKStrokeCap.Round,
    };
    static readonly SKPaint dimming = new();

    readonly List<TextInk> inks = [];
    readonly List<TextRule> rules = [];
    SKTextBlob?[] letters = [];
    bool isInkDue = true;

    public override Rectangle? LocalBounds
    {
        get
        {
            if (isPushed) return null;      // effects may have moved letters anywhere
            Settle();
            float reach = StrokeWidth / 2 + FontSize * 0.1f;        // accents and slanted letters extend beyond their cells
            if (textMaterial.OrNull() is { } material && material.ShadowColor.a > 0) reach += material.ShadowOffset.Length() * FontSize;
            return layout.Bounds.Inflate(reach);
        }
    }

    Color ShownStrokeColor => StrokeColor.a > 0 ? StrokeColor : textMaterial.OrNull()?.StrokeColor ?? Color.Clear;

    float StrokeWidth
    {
        get
        {
            float share = textMaterial.OrNull()?.StrokeWidth ?? 0;
            return (share > 0 ? share : StrokeColor.a > 0 ? UsualStrokeWidth : 0) * layout.FontSize;
        }
    }

    protected internal override void Paint(Painter painter)
    {
        Settle();
        if (isInkDue) MakeInk();
        float opacity = painter.Opacity * StateTint.a;
        if (layout.CharacterCount == 0 || opacity <= 0) return;
        if (isPushed) PaintLetters(painter.Canvas, opacity);
        else if (Color.a > 0) PaintWhole(painter.Canvas, opacity);
    }

    protected internal override void OnDestroy() => DropInk();

    void PaintWhole(SKCanvas canvas, float opacity)
    {
        var material = textMaterial.OrNull();
        float width = StrokeWidth;
        bool isDimmed = Color.a * opacity < 1 && width > 0;
        if (isDimmed)
        {
            // Faded as a whole, or the stroke would show through the letters.
            var bounds = LocalBounds!.Value;
            dimming.Color = SKColors.White.WithAlpha(ToByte(Color.a * opacity));
            canvas.SaveLayer(new SKRect(bounds.Left, -bounds.Top, bounds.Right, -bounds.Bottom), dimming);
        }
        float alpha = isDimmed ? 1 : Color.a * opacity;
        stroke.StrokeWidth = width;
        if (material is { ShadowColor.a: > 0 })
        {
            float x = material.ShadowOffset.X * layout.FontSize, y = -material.ShadowOffset.Y * layout.FontSize;
            fill.Color = stroke.Color = WithAlpha(material.ShadowColor, alpha);
            if (width > 0) DrawAll(canvas, stroke, x, y);
            DrawAll(canvas, fill, x, y);
        }
        if (width > 0)
        {
            stroke.Color = WithAlpha(ShownStrokeColor, alpha);
            DrawAll(canvas, stroke, 0, 0);
        }
        foreach (var ink in inks)
        {
            var color = ink.TagColor ?? Color.WithAlpha(1);
            fill.Color = WithAlpha(color, alpha);
            if (material is { HasGradient: true }) fill.Shader = ink.Gradient(material, color);
            canvas.DrawText(ink.Blob, 0, 0, fill);
            fill.Shader = null;
        }
        foreach (var rule in rules)
        {
            fill.Color = WithAlpha(rule.TagColor ?? Color.WithAlpha(1), alpha);
            canvas.DrawRect(Down(rule.Place), fill);
        }
        if (isDimmed) canvas.Restore();
    }

    void DrawAll(SKCanvas canvas, SKPaint paint, float x, float y)
    {
        foreach (var ink in inks) canvas.DrawText(ink.Blob, x, y, paint);
        foreach (var rule in rules)
        {
            var place = Down(rule.Place);
            place.Offset(x, y);
            canvas.DrawRect(place, paint);
        }
    }

    /// <summary>Draws each letter where its vertices are: first all strokes, then all letters.</summary>
    void PaintLetters(SKCanvas canvas, float opacity)
    {
        if (letters.Length < layout.CharacterCount) Array.Resize(ref letters, layout.CharacterCount);
        float width = StrokeWidth;
        if (width > 0)
        {
            stroke.StrokeWidth = width;
            for (int i = 0; i < layout.CharacterCount; i++) PaintLetter(canvas, i, stroke, ShownStrokeColor, opacity);
        }
        for (int i = 0; i < layout.CharacterCount; i++) PaintLetter(canvas, i, fill, null, opacity);
    }

    void PaintLetter(SKCanvas canvas, int index, SKPaint paint, Color? color, float opacity)
    {
        ref readonly var character = ref layout.Characters[index];
        uint packed = layout.VertexColors[character.FirstVertex];
        float alpha = (packed >> 24) / 255f * opacity;
        if (!character.IsVisible || alpha <= 0) return;
        paint.Color = color is { } given
            ? WithAlpha(given, alpha)
            : new((byte)packed, (byte)(packed >> 8), (byte)(packed >> 16), ToByte(alpha));

        // Maps the cell's corners to its vertices; two sides are enough, as a letter stays a parallelogram.
        var corners = layout.Vertices.AsSpan(character.FirstVertex, 4);
        bool isMoved = corners[0] != character.BottomLeft || corners[1] != character.TopLeft || corners[3] != character.BottomRight;
        if (isMoved)
        {
            float width = character.Right - character.Left, height = character.Top - character.Bottom;
            if (!(width > 0 && height > 0)) return;
            var across = (corners[3] - corners[0]) / width;
            var up = (corners[1] - corners[0]) / height;
            var start = corners[0] - across * character.Left - up * character.Bottom;
            canvas.Save();
            canvas.Concat(new SKMatrix(across.X, -up.X, start.X, -across.Y, up.Y, -start.Y, 0, 0, 1));
        }
        if ((letters[index] ??= TextBlobs.Make(layout, index, index + 1)) is { } blob) canvas.DrawText(blob, 0, 0, paint);
        if (IsUnderlined(index)) canvas.DrawRect(Down(RuleBelow(index)), paint);
        if (isMoved) canvas.Restore();
    }

    void MakeInk()
    {
        DropInk();
        isInkDue = false;
        if (layout.Shaped is not { } shaped) return;
        var characters = layout.Characters;
        bool isByLine = textMaterial.OrNull() is { HasGradient: true };
        for (int from = 0, to; from < characters.Length; from = to)
        {
            to = from + 1;
            while (to < characters.Length && (!isByLine || characters[to].Line == characters[from].Line)) to++;
            var done = new List<Color?>();
            for (int i = from; i < to; i++)
            {
                var color = shaped.Text.MarkOf(i).Color;
                if (!characters[i].IsVisible || done.Contains(color)) continue;
                done.Add(color);
                if (TextBlobs.Make(layout, from, to, c => shaped.Text.MarkOf(c).Color == color) is not { } blob) continue;
                inks.Add(new(blob, color, characters[i].Top, characters[i].Bottom));
            }
        }
        for (int i = 0; i < characters.Length; i++)
        {
            // Spaces between words are underlined too, but not those at the end of a line.
            bool isBetween = char.IsWhiteSpace(characters[i].Letter) && i + 1 < characters.Length && characters[i + 1].IsVisible
                && characters[i + 1].Line == characters[i].Line;
            if (!IsUnderlined(i) || !characters[i].IsVisible && !isBetween) continue;
            var place = RuleBelow(i);
            var color = shaped.Text.MarkOf(i).Color;
            if (rules.Count > 0 && rules[^1] is var last && last.TagColor == color && last.Place.Y == place.Y
                && Math.Abs(last.Place.Right - place.X) < place.Height)
                rules[^1] = last with { Place = last.Place.Union(place) };
            else if (characters[i].IsVisible) rules.Add(new(place, color));
        }
    }

    bool IsUnderlined(int character) =>
        textMaterial.OrNull() is { IsUnderlined: true } || layout.Shaped!.Text.MarkOf(character).IsUnderlined;

    Rectangle RuleBelow(int index)
    {
        ref readonly var character = ref layout.Characters[index];
        var face = layout.Shaped!.FaceOf(index);
        float top = character.Baseline + face.UnderlineTop * character.FontSize, height = face.UnderlineThickness * character.FontSize;
        return Rectangle.Between(new(character.Left, top - height), new(character.Right, top));
    }

    void DropInk()
    {
        foreach (var ink in inks) ink.Dispose();
        foreach (var letter in letters) letter?.Dispose();
        inks.Clear();
        rules.Clear();
        letters = [];
        isInkDue = true;
    }

    static SKRect Down(Rectangle rect) => new(rect.Left, -rect.Top, rect.Right, -rect.Bottom);

    static SKColor WithAlpha(Color color, float alpha) => color.WithAlpha(color.a * alpha).ToSkia();

    static byte ToByte(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + 0.5f);
}
