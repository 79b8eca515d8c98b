namespace Engine;

/// <summary>Lets the music give way to important sounds: down at once, and back over 0.6 seconds.</summary>
sealed class Ducking
{
    const float SecondsDown = 0.03f, SecondsBack = 0.6f;

    float deepest, now, held;

    /// <param name="decibels">Below 0. Of several, the deepest counts.</param>
    public void Begin(float decibels, float seconds)
    {
        // On its way back, the music sinks no deeper than the new sound asks for.
        deepest = Math.Min(held > 0 ? deepest : now, decibels);
        held = Math.Max(held, seconds);
    }

    /// <summary>Goes on by a time and returns the factor for the music.</summary>
    public float Next(float seconds)
    {
        held -= seconds;
        if (held > 0) now = Math.Max(now + deepest * seconds / SecondsDown, deepest);
        else
        {
            now = Math.Min(now - deepest * seconds / SecondsBack, 0);
            if (now == 0) deepest = 0;
        }
        return Decibels.ToFactor(now);
    }
}
