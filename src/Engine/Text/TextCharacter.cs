using System.Numerics;

namespace Engine;

/// <summary>A character of laid-out text and its cell, in the label's own space. Tags are no characters; blanks and line ends are invisible ones.</summary>
public struct TextCharacter
{
    public char Letter;

    /// <summary>Its place in the label's text, tags included.</summary>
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
