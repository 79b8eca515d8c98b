namespace Engine;

/// <summary>What a layer of a voice is made of.</summary>
enum SoundWave
{
    Sine, Triangle, Saw, Square,

    /// <summary>White noise.</summary>
    Noise,

    /// <summary>Clicks at random times, as many a second as the frequency.</summary>
    Crackle,

    /// <summary>Partials of a plucked string, the high ones dying first.</summary>
    String,

    /// <summary>Sines that the recipe lists.</summary>
    Modes,
}
