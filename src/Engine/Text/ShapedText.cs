using HarfBuzzSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Engine;

/// <summary>
/// The glyphs of a text. All measurements are fractions of the font size, so that the same shaping works for every size and width.
/// </summary>
sealed class ShapedText
{
    static readonly Buffer buffer = new();

    readonly List<ShapedGlyph> glyphs = [];
    readonly int[] firstGlyph, glyphCount;
    readonly FontFace[] faces;
    readonly float[] advances;
    readonly byte[] levels;

    public ShapedText(MarkedText text, FontAsset? font, FontWeight weight, bool isItalic, bool isRightToLeft)
    {
        Text = text;
        int length = text.Length;
        (firstGlyph, glyphCount) = (new int[length], new int[length]);
        (faces, advances, levels) = (new FontFace[length], new float[length], new byte[length]);
        MixesDirections = TextDirections.Find(text.Letters, isRightToLeft, levels);
        for (int i = 0; i < length; i++) faces[i] = FaceOf(i, font, weight, isItalic);
        for (int from = 0, to; from < length; from = to)
        {
            to = from + 1;
            while (to < length && faces[to] == faces[from] && levels[to] == levels[from]
                && text.MarkOf(to).SizeFrom(1) == text.MarkOf(from).SizeFrom(1))
                to++;
            Shape(from, to);
        }
        DefaultFace = length > 0 ? faces[0] : FontFaces.For(font, weight, isItalic, ' ');
        EllipsisFace = FontFaces.For(font, weight, isItalic, '…');
        Ellipsis = EllipsisFace.GlyphOf('…');
        EllipsisAdvance = EllipsisFace.AdvanceOf(Ellipsis);
    }

    public MarkedText Text { get; }

    public int Length => Text.Length;

    /// <summary>Whether anything reads from right to left.</summary>
    public bool MixesDirections { get; }

    public ReadOnlySpan<byte> Levels => levels;

    /// <summary>Determines the line height of an empty text.</summary>
    public FontFace DefaultFace { get; }

    public FontFace EllipsisFace { get; }
    public ushort Ellipsis { get; }
    public float EllipsisAdvance { get; }

    public FontFace FaceOf(int character) => faces[character];

    public float AdvanceOf(int character) => advances[character];

    /// <summary>Empty for line breaks, and for characters that a neighbour's glyph shows.</summary>
    public ReadOnlySpan<ShapedGlyph> GlyphsOf(int character) =>
        System.Runtime.InteropServices.CollectionsMarshal.AsSpan(glyphs).Slice(firstGlyph[character], glyphCount[character]);

    FontFace FaceOf(int character, FontAsset? font, FontWeight weight, bool isItalic)
    {
        string letters = Text.Letters;
        char letter = letters[character];
        // Low surrogates use the typeface of the character before them, as do spaces with the same formatting.
        if (character > 0 && (char.IsLowSurrogate(letter)
            || char.IsWhiteSpace(letter) && Text.MarkIndexOf(character) == Text.MarkIndexOf(character - 1)))
            return faces[character - 1];
        var mark = Text.MarkOf(character);
        if (mark.IsBold) weight = weight < FontWeight.Bold ? FontWeight.Bold : FontWeight.ExtraBold;
        int codePoint = char.IsHighSurrogate(letter) && character + 1 < letters.Length && char.IsLowSurrogate(letters[character + 1])
            ? char.ConvertToUtf32(letter, letters[character + 1]) : char.IsControl(letter) ? ' ' : letter;
        return FontFaces.For(font, weight, isItalic || mark.IsItalic, codePoint);
    }

    void Shape(int from, int to)
    {
        var face = faces[from];
        buffer.ClearContents();
        buffer.AddUtf16(Text.Letters.AsSpan(), from, to - from);
        buffer.GuessSegmentProperties();
        buffer.Direction = levels[from] % 2 == 1 ? Direction.RightToLeft : Direction.LeftToRight;
        face.Shape(buffer);
        var infos = buffer.GetGlyphInfoSpan();
        var positions = buffer.GetGlyphPositionSpan();
        for (int i = 0; i < infos.Length; i++)
        {
            int character = (int)infos[i].Cluster;
            if (glyphCount[character] == 0) firstGlyph[character] = glyphs.Count;
            if (char.IsControl(Text.Letters[character])) continue;
            float x = advances[character] + face.Measure(positions[i].XOffset);
            glyphs.Add(new((ushort)infos[i].Codepoint, x, face.Measure(positions[i].YOffset)));
            glyphCount[character]++;
            advances[character] += face.Measure(positions[i].XAdvance);
        }
    }
}

/// <summary>A glyph and its offset from its character's start on the baseline, in fractions of the font size.</summary>
readonly record struct ShapedGlyph(ushort Id, float X, float Y);

/// <summary>
/// The direction in which each character reads: even levels left to right, odd ones right to left. A simplified version of the
/// Unicode bidirectional algorithm (UAX 9) that knows letters, numbers and whatever is between them.
/// </summary>
static class TextDirections
{
    /// <returns>False if everything reads left to right, and all levels stay 0.</returns>
    public static bool Find(ReadOnlySpan<char> text, bool isRightToLeft, Span<byte> levels)
    {
        levels.Clear();
        if (!isRightToLeft && !text.ContainsAnyInRange('\u0590', '\u08FF') && !text.ContainsAnyInRange('\uFB1D', '\uFEFC')) return false;
        byte start = (byte)(isRightToLeft ? 1 : 0), last = start;
        int neutrals = 0;                       // characters before this one whose level depends on both sides
        for (int i = 0; i <= text.Length; i++)
        {
            bool isEnd = i == text.Length || text[i] == '\n';
            byte level;
            if (isEnd) level = start;
            else if (IsRightToLeft(text[i])) level = 1;
            else if (char.IsDigit(text[i])) level = (byte)(last == 0 ? 0 : 2);
            else if (char.IsLetter(text[i])) level = (byte)(isRightToLeft ? 2 : 0);
            else { neutrals++; continue; }
            // Whatever is between a right-to-left word and its number reads like the word.
            byte between = level == last ? level : level > 0 && last > 0 ? (byte)1 : start;
            levels.Slice(i - neutrals, neutrals).Fill(between);
            neutrals = 0;
            if (i < text.Length) levels[i] = level;
            last = level;
        }
        return true;
    }

    static bool IsRightToLeft(char c) =>
        c is >= '\u0590' and <= '\u08FF' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFC' && !char.IsDigit(c);

    /// <summary>Reorders the characters of one line from reading order to their order on screen, from left to right.</summary>
    public static void Arrange(Span<int> line, ReadOnlySpan<byte> levels)
    {
        byte highest = 0;
        foreach (int character in line) highest = Math.Max(highest, levels[character]);
        for (byte level = highest; level > 0; level--)
            for (int i = 0; i < line.Length; i++)
            {
                int from = i;
                while (i < line.Length && levels[line[i]] >= level) i++;
                line[from..i].Reverse();
            }
    }
}
