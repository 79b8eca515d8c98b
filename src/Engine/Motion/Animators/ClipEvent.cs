namespace Engine;

/// <summary>A moment of a clip that calls a public operation, or code.</summary>
/// <param name="Place">Where it is written, for messages.</param>
readonly record struct ClipEvent(float Time, string Call, string Place);
