using System.Runtime.InteropServices;

namespace Engine;

public sealed partial class TextLayout
{
    int[] order = [];

    /// <summary>The largest font size between two limits at which all of the text fits without breaking a word.</summary>
    internal static float FitSize(
        ShapedText shaped, TextFormat format, Rectangle area, float smallest, float largest, List<TextLine> scratch)
    {
        bool Fits(float size)
        {
            var (width, height) = BreakLines(shaped, format with { FontSize = size }, area.Width, scratch);
            return width <= area.Width * Tolerance && height <= area.Height * Tolerance && !scratch.Exists(static l => l.BreaksWord);
        }
        if (largest <= smallest || Fits(largest)) return Math.Max(largest, smallest);
        float low = smallest, high = largest;
        while (high - low > largest / 256)
        {
            float middle = (low + high) / 2;
            if (Fits(middle)) low = middle; else high = middle;
        }
        return low;
    }

    /// <summary>
    /// Places every character. An area without width or height sets no limit there, and the text is aligned to its point.
    /// </summary>
    internal void Arrange(ShapedText shaped, in TextFormat format, Rectangle area)
    {
        Shaped = shaped;
        FontSize = format.FontSize;
        CharacterCount = shaped.Length;
        if (characters.Length < CharacterCount) characters = new TextCharacter[CharacterCount];
        FirstOverflowing = EllipsisAt = -1;
        BreakLines(shaped, format, area.Width, lines);
        if (format.Overflow != TextOverflow.Ellipsis) FillLastLines(shaped, format, lines);

        var (first, end) = ChooseLines(format, area.Height);
        float height = 0;
        for (int i = first; i < end; i++) height += lines[i].Ascent + (i + 1 < end ? lines[i].Step : lines[i].Descent);
        float top = format.VerticalAlignment switch
        {
            VerticalTextAlignment.Top => area.Top,
            VerticalTextAlignment.Bottom => area.Bottom + height,
            _ => area.Center.Y + height / 2,
        };
        float baseline = top, left = float.MaxValue, right = float.MinValue;
        var all = CollectionsMarshal.AsSpan(lines);
        for (int i = 0; i < all.Length; i++)
        {
            bool isShown = i >= first && i < end;
            if (isShown) baseline -= all[i].Ascent;
            var (from, to) = PlaceLine(format, area, i, baseline, isShown);
            if (!isShown) continue;
            baseline -= all[i].Step;
            (left, right) = (Math.Min(left, from), Math.Max(right, to));
        }
        Bounds = new(left, top - height, right - left, height);
    }

    /// <summary>
    /// The lines to show: those that fit, but at least one, so that no label vanishes because its rectangle is slightly too low.
    /// </summary>
    (int First, int End) ChooseLines(in TextFormat format, float height)
    {
        PageCount = 1;
        if (!(height > 0)) return (0, lines.Count);
        int first = 0, page = 1;
        while (true)
        {
            int end = first;
            float used = 0;
            while (end < lines.Count && (end == first || used + lines[end].Ascent + lines[end].Descent <= height * Tolerance))
            {
                used += lines[end].Ascent + lines[end].Step;
                end++;
            }
            bool isAll = end == lines.Count;
            if (format.Overflow != TextOverflow.Page)
            {
                if (!isAll) FirstOverflowing = lines[end].Start;
                return (first, format.Overflow == TextOverflow.Overflow ? lines.Count : end);
            }
            if (isAll || page >= format.Page)
            {
                if (!isAll) FirstOverflowing = lines[end].Start;
                PageCount = page + CountPages(end, height);
                return (first, end);
            }
            first = end;
            page++;
        }
    }

    int CountPages(int first, float height)
    {
        int pages = 0;
        while (first < lines.Count)
        {
            int end = first;
            for (float used = 0; end < lines.Count
                && (end == first || used + lines[end].Ascent + lines[end].Descent <= height * Tolerance); end++)
                used += lines[end].Ascent + lines[end].Step;
            first = end;
            pages++;
        }
        return pages;
    }

    (float Left, float Right) PlaceLine(in TextFormat format, Rectangle area, int index, float baseline, bool isShown)
    {
        var line = lines[index];
        var shaped = Shaped!;
        int inkEnd = line.InkEnd;
        float width = line.Width;
        if (isShown && area.Width > 0 && format.Overflow != TextOverflow.Overflow) (inkEnd, width) = CutLine(format, line, area.Width);

        float stretch = 0;          // extra width for each space of a justified line
        if (format.Alignment == TextAlignment.Justified && !line.EndsParagraph && area.Width > width)
        {
            int blanks = 0;
            for (int i = line.Start; i < inkEnd; i++) if (IsBlank(shaped.Text.Letters[i])) blanks++;
            if (blanks > 0) stretch = (area.Width - width) / blanks;
        }
        float left = format.Alignment switch
        {
            TextAlignment.Center => area.Center.X - width / 2,
            TextAlignment.Right => area.Right - width,
            _ => area.Left,
        };
        if (order.Length < line.End - line.Start) order = new int[Math.Max(line.End - line.Start, 32)];
        var places = order.AsSpan(0, line.End - line.Start);
        for (int i = 0; i < places.Length; i++) places[i] = line.Start + i;
        if (shaped.MixesDirections) TextDirections.Arrange(places[..Math.Min(line.InkEnd - line.Start, places.Length)], shaped.Levels);

        float x = left;
        foreach (int i in places)
        {
            char letter = shaped.Text.Letters[i];
            bool isEllipsis = i == EllipsisAt;
            float size = shaped.Text.MarkOf(i).SizeFrom(format.FontSize);
            float advance = isEllipsis
                ? shaped.EllipsisAdvance * size
                : Advance(shaped, format, i) + (IsBlank(letter) && i < inkEnd ? stretch : 0);
            bool isVisible = isShown && (isEllipsis || i < inkEnd && !char.IsWhiteSpace(letter) && shaped.GlyphsOf(i).Length > 0);
            var face = shaped.FaceOf(i);
            characters[i] = new TextCharacter
            {
                Letter = letter, SourceIndex = shaped.Text.SourceOf(i), Line = index, IsVisible = isVisible,
                FirstVertex = i * 4, FontSize = size, Baseline = baseline,
                Left = x, Right = x + advance - (isEllipsis ? 0 : format.LetterSpacing / 100 * size),
                Bottom = baseline - face.Descent * size, Top = baseline + face.Ascent * size,
            };
            x += advance;
        }
        return (left, left + Math.Max(width, stretch > 0 ? area.Width : 0));
    }

    /// <summary>Cuts a line that is too wide, and the last visible one if "…" has to show that more text follows.</summary>
    (int InkEnd, float Width) CutLine(in TextFormat format, in TextLine line, float limit)
    {
        var shaped = Shaped!;
        bool isTooWide = line.Width > limit * Tolerance;
        bool breaksOff = format.Overflow == TextOverflow.Ellipsis && FirstOverflowing == line.End && line.End < shaped.Length;
        if (!isTooWide && !breaksOff) return (line.InkEnd, line.Width);
        float size = shaped.Text.MarkOf(Math.Max(line.InkEnd - 1, line.Start)).SizeFrom(format.FontSize);
        float ellipsis = format.Overflow == TextOverflow.Ellipsis ? shaped.EllipsisAdvance * size : 0, width = 0;
        int end = line.Start;
        while (end < line.InkEnd && width + Advance(shaped, format, end) + ellipsis <= limit * Tolerance)
            width += Advance(shaped, format, end++);
        while (ellipsis > 0 && end > line.Start && IsBlank(shaped.Text.Letters[end - 1])) width -= Advance(shaped, format, --end);
        if (ellipsis > 0) EllipsisAt = Math.Min(end, shaped.Length - 1);
        if (FirstOverflowing < 0 || FirstOverflowing > end) FirstOverflowing = end;
        return (end, width + ellipsis);
    }
}
