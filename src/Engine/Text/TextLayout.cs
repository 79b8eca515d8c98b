using System.Numerics;

namespace Engine;

/// <summary>
/// The position of each character of a label. Effects write to <see cref="Vertices"/> and <see cref="VertexColors"/>, then call
/// <see cref="Label.PushVertices"/>; the characters' own corners stay as they were laid out.
/// </summary>
public sealed partial class TextLayout
{
    TextCharacter[] characters = [];
    Vector3[]? vertices;
    uint[]? colors;
    Color baseColor = Color.White;

    internal ShapedText? Shaped { get; private set; }

    public int CharacterCount { get; private set; }

    public ReadOnlySpan<TextCharacter> Characters => characters.AsSpan(0, CharacterCount);

    public int LineCount => lines.Count;

    /// <summary>Whether a word was too long for any line.</summary>
    public bool BreaksWord => lines.Exists(static line => line.BreaksWord);

    /// <summary>The number of pages, if the label shows one page at a time; otherwise 1.</summary>
    public int PageCount { get; private set; } = 1;

    /// <summary>The first character that doesn't fit the rectangle; −1 if all fit.</summary>
    public int FirstOverflowing { get; private set; } = -1;

    /// <summary>The font size that was used, after fitting.</summary>
    public float FontSize { get; private set; }

    /// <summary>The rectangle around the lines shown.</summary>
    public Rectangle Bounds { get; private set; }

    /// <summary>Four corners per character: bottom left, top left, top right, bottom right.</summary>
    public Vector3[] Vertices { get { MakeVertices(); return vertices!; } }

    /// <summary>A 32-bit colour for each vertex, red in the lowest byte and alpha in the highest.</summary>
    public uint[] VertexColors { get { MakeVertices(); return colors!; } }

    /// <summary>The character that "…" replaces; −1 if there is none.</summary>
    internal int EllipsisAt { get; private set; } = -1;

    /// <summary>Resets all vertices to the positions and colours of the layout.</summary>
    internal void ResetVertices(Color color, bool keepsAlpha = false)
    {
        baseColor = color;
        if (vertices is null || colors is null) return;
        if (vertices.Length != CharacterCount * 4)
        {
            vertices = new Vector3[CharacterCount * 4];
            colors = new uint[CharacterCount * 4];
            keepsAlpha = false;
        }
        for (int i = 0; i < CharacterCount; i++)
        {
            ref var character = ref characters[i];
            int at = i * 4;
            vertices[at] = character.BottomLeft;
            vertices[at + 1] = character.TopLeft;
            vertices[at + 2] = character.TopRight;
            vertices[at + 3] = character.BottomRight;
            uint packed = Pack(ColorOf(i, color));
            for (int k = at; k < at + 4; k++) colors[k] = keepsAlpha ? packed & 0xFFFFFF | colors[k] & 0xFF000000 : packed;
        }
    }

    /// <summary>A character's colour: its tag's, faded like the label, or the label's own.</summary>
    internal Color ColorOf(int character, Color labelColor) =>
        Shaped!.Text.MarkOf(character).Color is { } tagged ? tagged.WithAlpha(tagged.a * labelColor.a) : labelColor;

    void MakeVertices()
    {
        if (vertices != null) return;
        vertices = [];
        colors = [];
        ResetVertices(baseColor);
    }

    static uint Pack(Color color)
    {
        var c = color.ToSkia();
        return (uint)(c.Red | c.Green << 8 | c.Blue << 16 | c.Alpha << 24);
    }
}

/// <summary>One line of laid-out text.</summary>
/// <param name="Start">Its first character.</param>
/// <param name="InkEnd">The index after its last character that isn't a space.</param>
/// <param name="End">Where the next line starts.</param>
/// <param name="Ascent">From the baseline up, and <paramref name="Descent"/> down to its lower edge.</param>
/// <param name="Step">From its baseline to the next, minus the next line's ascent.</param>
/// <param name="BreaksWord">Whether it ends within a word that is too long for any line.</param>
readonly record struct TextLine(
    int Start, int InkEnd, int End, float Width, float Ascent, float Descent, float Step, bool EndsParagraph, bool BreaksWord);

/// <summary>
/// A character of laid-out text and its cell, in the label's own space. Tags aren't characters; spaces and line breaks are invisible ones.
/// </summary>
public struct TextCharacter
{
    public char Letter;

    /// <summary>Its index in the label's text, including tags.</summary>
    public int SourceIndex;

    /// <summary>Counted from 0.</summary>
    public int Line;

    public bool IsVisible;

    /// <summary>The first of its four vertices in <see cref="TextLayout.Vertices"/>.</summary>
    public int FirstVertex;

    public float Left, Right, Bottom, Top, Baseline;

    internal float FontSize;

    public readonly Vector3 BottomLeft => new(Left, Bottom, 0);
    public readonly Vector3 TopLeft => new(Left, Top, 0);
    public readonly Vector3 TopRight => new(Right, Top, 0);
    public readonly Vector3 BottomRight => new(Right, Bottom, 0);
}

/// <summary>An underline, and the colour that its tag gives it.</summary>
readonly record struct TextRule(Rectangle Place, Color? TagColor);
