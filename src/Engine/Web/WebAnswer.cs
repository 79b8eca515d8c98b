namespace Engine;

/// <param name="Status">The HTTP status, or 0 when no answer came.</param>
/// <param name="Error">What went wrong; empty for a success.</param>
readonly record struct WebAnswer(int Status, byte[] Body, string Error);
