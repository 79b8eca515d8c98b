using System.Numerics;

namespace Engine;

/// <summary>One report of a device.</summary>
readonly record struct InputEvent(InputEventKind Kind, Vector2 Place = default, int Button = 0, bool IsDown = false, long Touch = 0, string? Text = null);
