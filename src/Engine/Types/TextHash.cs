namespace Engine;

/// <summary>
/// A 32-bit hash that content and saved data store in place of a text. Unlike
/// <see cref="string.GetHashCode()"/> it is the same in every run.
/// </summary>
public static class TextHash
{
    /// <summary>Two hashes take alternate characters of the text; a null character ends it.</summary>
    public static int Of(ReadOnlySpan<char> text)
    {
        uint first = 5381, second = 5381;
        for (int i = 0; i < text.Length && text[i] != 0; i += 2)
        {
            first = first * 33 ^ text[i];
            if (i + 1 >= text.Length || text[i + 1] == 0) break;
            second = second * 33 ^ text[i + 1];
        }
        return (int)(first + second * 1566083941);
    }
}
