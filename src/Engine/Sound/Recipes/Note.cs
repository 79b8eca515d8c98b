namespace Engine;

/// <summary>A written note. Start and length are counted in steps.</summary>
/// <param name="Tone">'\0' for a note with a pitch of its own; in music also '1' to '9', 'r' and 'f' for tones of the chord.</param>
readonly record struct Note(float Start, float Length, int Pitch, char Tone, float Decibels);
