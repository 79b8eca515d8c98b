namespace Engine;

/// <summary>Notes as numbers of semitones: C4 is 60, as on keyboards that speak to computers; A4 sounds at 440 Hz.</summary>
static class Pitch
{
    public const int C4 = 60, C5 = 72;

    public static float Frequency(float pitch) => 440 * MathF.Pow(2, (pitch - 69) / 12);

    /// <summary>Reads "F4", "Bb3", "C#5".</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out int pitch)
    {
        pitch = 0;
        if (text.Length < 2 || !char.IsAsciiDigit(text[^1]) || !TryParseClass(text[..^1], out int inOctave)) return false;
        pitch = (text[^1] - '0' + 1) * 12 + inOctave;
        return true;
    }

    /// <summary>Reads a note without its octave: 0 for C to 11 for B.</summary>
    public static bool TryParseClass(ReadOnlySpan<char> text, out int inOctave)
    {
        inOctave = 0;
        if (text.Length is < 1 or > 2) return false;
        int letter = "C D EF G A B".IndexOf(text[0]);
        if (letter < 0 || text[0] == ' ' || text.Length == 2 && text[1] is not ('b' or '#')) return false;
        inOctave = letter + (text.Length == 1 ? 0 : text[1] == '#' ? 1 : -1);
        return true;
    }
}
