namespace Engine;

/// <summary>The value of a field at a time of a clip.</summary>
/// <param name="Ease">How the value gets here from the key before.</param>
readonly record struct ClipKey<T>(float Time, T Value, Ease Ease);
