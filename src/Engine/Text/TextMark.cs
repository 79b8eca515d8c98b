namespace Engine;

/// <summary>What tags ask for a stretch of text.</summary>
/// <param name="Size">In units, or as a factor where <paramref name="IsFactor"/> says so.</param>
readonly record struct TextMark(bool IsBold, bool IsItalic, bool IsUnderlined, Color? Color, float Size = 1, bool IsFactor = true)
{
    public static readonly TextMark None = new(false, false, false, null);

    public float SizeFrom(float fontSize) => IsFactor ? fontSize * Size : Size;
}
