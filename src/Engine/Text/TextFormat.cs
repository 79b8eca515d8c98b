namespace Engine;

/// <summary>How shaped text is broken into lines and placed. Spacings are hundredths of the font size.</summary>
readonly record struct TextFormat(
    float FontSize, TextAlignment Alignment, VerticalTextAlignment VerticalAlignment, bool Wraps, TextOverflow Overflow, int Page,
    float LetterSpacing, float WordSpacing, float LineSpacing, float ParagraphSpacing);

/// <summary>How lines are aligned within the width of their rectangle.</summary>
public enum TextAlignment { Left, Center, Right, Justified }

/// <summary>How a block of lines is aligned within the height of its rectangle.</summary>
public enum VerticalTextAlignment { Top, Middle, Bottom }

/// <summary>What happens to text that is longer than its rectangle.</summary>
public enum TextOverflow
{
    /// <summary>It extends beyond the rectangle.</summary>
    Overflow,

    /// <summary>Lines that don't fit are left out.</summary>
    Truncate,

    /// <summary>Like <see cref="Truncate"/>, with "…" where the text is cut off.</summary>
    Ellipsis,

    /// <summary>One page of lines is shown.</summary>
    Page,
}
