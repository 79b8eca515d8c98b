namespace Engine;

/// <summary>A sine of a struck body.</summary>
/// <param name="Ratio">To the note's frequency.</param>
/// <param name="Gain">As a factor.</param>
/// <param name="Decay">Seconds in which it falls to a thousandth.</param>
readonly record struct SoundMode(float Ratio, float Gain, float Decay);
