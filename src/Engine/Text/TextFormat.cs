namespace Engine;

/// <summary>How shaped text is broken into lines and placed. Spacings are hundredths of the font size.</summary>
readonly record struct TextFormat(
    float FontSize, TextAlignment Alignment, VerticalTextAlignment VerticalAlignment, bool Wraps, TextOverflow Overflow, int Page,
    float LetterSpacing, float WordSpacing, float LineSpacing, float ParagraphSpacing);
