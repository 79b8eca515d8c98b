namespace Engine;

public sealed partial class TextLayout
{
    // Allows for rounding errors between a sum of widths and the rectangle that was fitted to it.
    const float Tolerance = 1.0005f;

    // A paragraph's last line looks lost if it is shorter than this fraction of the line above it.
    const float ShortestLastLine = 0.25f;

    readonly List<TextLine> lines = [];

    internal static float Advance(ShapedText shaped, in TextFormat format, int character)
    {
        float size = shaped.Text.MarkOf(character).SizeFrom(format.FontSize);
        char letter = shaped.Text.Letters[character];
        if (char.IsControl(letter) || char.IsLowSurrogate(letter)) return shaped.AdvanceOf(character) * size;
        float spacing = format.LetterSpacing + (IsBlank(letter) ? format.WordSpacing : 0);
        return (shaped.AdvanceOf(character) + spacing / 100) * size;
    }

    /// <summary>Breaks text into lines no wider than a limit, which may be infinite.</summary>
    /// <returns>Width and height of all lines.</returns>
    internal static (float Width, float Height) BreakLines(ShapedText shaped, in TextFormat format, float limit, List<TextLine> lines)
    {
        lines.Clear();
        string letters = shaped.Text.Letters;
        if (!format.Wraps || !(limit > 0)) limit = float.PositiveInfinity;
        limit *= Tolerance;
        float widest = 0, height = 0;
        int start = 0;
        do
        {
            var line = NextLine(shaped, format, start, limit);
            lines.Add(line);
            widest = Math.Max(widest, line.Width);
            height += line.Ascent + line.Descent;
            if (line.End < letters.Length || EndsInNewLine(letters, line)) height += line.Step - line.Descent;
            start = line.End;
        }
        while (start < letters.Length);
        // A line break at the very end adds an empty line.
        if (EndsInNewLine(letters, lines[^1]))
        {
            var (ascent, descent, gap) = HeightOf(shaped, format, letters.Length - 1);
            lines.Add(new(letters.Length, letters.Length, letters.Length, 0, ascent, descent, descent + gap, true, false));
            height += ascent + descent;
        }
        return (widest, height);
    }

    /// <summary>Moves words down to last lines that would be too short. The number of lines stays, and none gets too wide.</summary>
    static void FillLastLines(ShapedText shaped, in TextFormat format, List<TextLine> lines)
    {
        for (int last = 1; last < lines.Count; last++)
        {
            if (!lines[last].EndsParagraph || lines[last - 1].EndsParagraph || lines[last - 1].BreaksWord) continue;
            while (lines[last].Width < lines[last - 1].Width * ShortestLastLine)
            {
                var above = NextLine(shaped, format, lines[last - 1].Start, lines[last - 1].Width / Tolerance);
                var below = NextLine(shaped, format, above.End, above.Width);
                if (above.BreaksWord || above.End >= lines[last - 1].End || below.End != lines[last].End) break;
                (lines[last - 1], lines[last]) = (above, below);
            }
        }
    }

    static bool EndsInNewLine(string letters, in TextLine line) =>
        line.End == letters.Length && line.End > line.Start && letters[^1] == '\n';

    static TextLine NextLine(ShapedText shaped, in TextFormat format, int start, float limit)
    {
        string letters = shaped.Text.Letters;
        int end = start, breakAt = -1;
        float x = 0, ink = 0;
        bool endsParagraph = true, breaksWord = false;
        for (int i = start; i < letters.Length; i++)
        {
            end = i + 1;
            char letter = letters[i];
            if (letter == '\n') break;
            float advance = Advance(shaped, format, i);
            if (IsBlank(letter)) { x += advance; breakAt = i + 1; continue; }       // spaces may extend beyond the edge
            float spacing = format.LetterSpacing / 100 * shaped.Text.MarkOf(i).SizeFrom(format.FontSize);
            if (x + advance - spacing > limit && i > start)
            {
                breaksWord = breakAt <= start;
                end = breaksWord ? i : breakAt;
                if (breaksWord && char.IsLowSurrogate(letter) && end - 1 > start) end--;
                endsParagraph = false;
                break;
            }
            x += advance;
            ink = x - spacing;
            if (letter is '-' or '–' or '—' or '/' && i > start || IsIdeograph(letter)) breakAt = i + 1;
        }
        int inkEnd = end;
        while (inkEnd > start && (IsBlank(letters[inkEnd - 1]) || char.IsControl(letters[inkEnd - 1]))) inkEnd--;
        if (!endsParagraph) ink = WidthOf(shaped, format, start, inkEnd);
        float ascent = 0, descent = 0, gap = 0;
        for (int i = start; i < Math.Max(inkEnd, Math.Min(start + 1, letters.Length)); i++)
        {
            var (a, d, g) = HeightOf(shaped, format, i);
            (ascent, descent, gap) = (Math.Max(ascent, a), Math.Max(descent, d), Math.Max(gap, g));
        }
        if (letters.Length == 0) (ascent, descent, gap) = HeightOf(shaped, format, -1);
        float step = descent + gap + (format.LineSpacing + (endsParagraph ? format.ParagraphSpacing : 0)) / 100 * format.FontSize;
        return new(start, inkEnd, end, ink, ascent, descent, step, endsParagraph, breaksWord);
    }

    static float WidthOf(ShapedText shaped, in TextFormat format, int from, int to)
    {
        float width = 0;
        for (int i = from; i < to; i++) width += Advance(shaped, format, i);
        return to > from ? width - format.LetterSpacing / 100 * shaped.Text.MarkOf(to - 1).SizeFrom(format.FontSize) : 0;
    }

    static (float Ascent, float Descent, float Gap) HeightOf(ShapedText shaped, in TextFormat format, int character)
    {
        var face = character < 0 ? shaped.DefaultFace : shaped.FaceOf(character);
        float size = character < 0 ? format.FontSize : shaped.Text.MarkOf(character).SizeFrom(format.FontSize);
        return (face.Ascent * size, face.Descent * size, face.Gap * size);
    }

    /// <summary>Spaces at which lines can break, so not the non-breaking ones.</summary>
    static bool IsBlank(char letter) =>
        letter is ' ' or '\t' or '\u200B' or '\u3000' || letter is >= '\u2000' and <= '\u200A' && letter != '\u2007';

    static bool IsIdeograph(char letter) => letter is >= '\u3040' and <= '\u30FF' or >= '\u3400' and <= '\u9FFF';
}
