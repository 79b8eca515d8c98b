namespace Engine;

/// <summary>
/// Which way each character reads: even levels to the right, odd ones to the left. A short form of the Unicode
/// bidirectional algorithm (UAX 9) that knows letters, numbers and what stands between them.
/// </summary>
static class TextDirections
{
    /// <returns>False when all reads to the right and the levels stay 0.</returns>
    public static bool Find(ReadOnlySpan<char> text, bool isRightToLeft, Span<byte> levels)
    {
        levels.Clear();
        if (!isRightToLeft && !text.ContainsAnyInRange('\u0590', '\u08FF') && !text.ContainsAnyInRange('\uFB1D', '\uFEFC')) return false;
        byte start = (byte)(isRightToLeft ? 1 : 0), last = start;
        int neutrals = 0;                       // characters before this one that take the level of both sides
        for (int i = 0; i <= text.Length; i++)
        {
            bool isEnd = i == text.Length || text[i] == '\n';
            byte level;
            if (isEnd) level = start;
            else if (IsRightToLeft(text[i])) level = 1;
            else if (char.IsDigit(text[i])) level = (byte)(last == 0 ? 0 : 2);
            else if (char.IsLetter(text[i])) level = (byte)(isRightToLeft ? 2 : 0);
            else { neutrals++; continue; }
            // Between a right-to-left word and its number reads like the word.
            byte between = level == last ? level : level > 0 && last > 0 ? (byte)1 : start;
            levels.Slice(i - neutrals, neutrals).Fill(between);
            neutrals = 0;
            if (i < text.Length) levels[i] = level;
            last = level;
        }
        return true;
    }

    static bool IsRightToLeft(char c) => c is >= '\u0590' and <= '\u08FF' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFC' && !char.IsDigit(c);

    /// <summary>Puts the characters of one line, given in reading order, into the order in which they stand from left to right.</summary>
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
