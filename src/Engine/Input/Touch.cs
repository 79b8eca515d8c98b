using System.Numerics;

namespace Engine;

/// <summary>One finger on a touch screen, in pixels from the lower left corner of the screen.</summary>
/// <param name="IsNew">Whether it came down in this frame.</param>
/// <param name="HasEnded">Whether it was lifted in this frame; it is gone in the next.</param>
public readonly record struct Touch(long Id, Vector2 Position, bool IsNew, bool HasEnded);
