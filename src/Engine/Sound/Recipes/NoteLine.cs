using System.Globalization;

namespace Engine;

/// <summary>
/// Reads notes: "F4" lasts a step, "F4:3" three, "." rests, "+" joins a chord, "!" is 4 dB louder, "?" 5 dB softer, "x" is
/// C4, and "|" only guides the eye.
/// </summary>
sealed class NoteLine
{
    public readonly Note[] Notes;

    /// <summary>In steps, including the rests at its end.</summary>
    public readonly float Length;

    NoteLine(string text, bool hasChords, RecipeNode node)
    {
        var notes = new List<Note>();
        foreach (string word in text.Split([' ', '\t', '|'], StringSplitOptions.RemoveEmptyEntries))
        {
            int colon = word.IndexOf(':');
            float length = 1;
            bool isNumber = colon < 0
                || float.TryParse(word.AsSpan(colon + 1), NumberStyles.Float, CultureInfo.InvariantCulture, out length);
            if (!isNumber || length is not (>= 0.01f and <= 256))
                throw node.Fault($"\"{word}\" has an unreadable length; write F4:3 for three steps");
            string chord = colon < 0 ? word : word[..colon];
            if (chord != ".")
                foreach (string name in chord.Split('+')) notes.Add(Read(name, Length, length, hasChords, node));
            Length += length;
        }
        if (Length == 0) throw node.Fault("There are no notes; write \".\" for a rest");
        Notes = [.. notes];
    }

    /// <summary>Reads the takes of an effect, separated by " / ".</summary>
    public static NoteLine[] ReadTakes(string text, RecipeNode node) =>
        [.. text.Split(" / ").Select(take => new NoteLine(take, hasChords: false, node))];

    /// <summary>Reads a phrase of music, which may use chord tones.</summary>
    public static NoteLine ReadPhrase(string text, RecipeNode node) => new(text, hasChords: true, node);

    static Note Read(string name, float start, float length, bool hasChords, RecipeNode node)
    {
        var bare = name.AsSpan().TrimEnd("!?");
        float decibels = 0;
        foreach (char mark in name.AsSpan(bare.Length)) decibels += mark == '!' ? 4 : -5;
        if (bare is "x") return new(start, length, Pitch.C4, '\0', decibels);
        if (hasChords && bare.Length == 1 && bare[0] is >= '1' and <= '9' or 'r' or 'f') return new(start, length, 0, bare[0], decibels);
        if (Pitch.TryParse(bare, out int pitch)) return new(start, length, pitch, '\0', decibels);
        throw node.Fault($"\"{name}\" isn't a note; write F4, Bb3, C#5, x or .");
    }
}

/// <summary>A written note. Start and length are counted in steps.</summary>
/// <param name="Tone">'\0' for a note with its own pitch; in music also '1' to '9', 'r' and 'f' for chord tones.</param>
readonly record struct Note(float Start, float Length, int Pitch, char Tone, float Decibels);

/// <summary>Notes as MIDI numbers: C4 is 60. A4 sounds at 440 Hz.</summary>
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

static class Decibels
{
    public static float ToFactor(float decibels) => MathF.Pow(10, decibels / 20);

    public static float FromFactor(float factor) => 20 * MathF.Log10(Math.Max(factor, 1e-9f));
}
