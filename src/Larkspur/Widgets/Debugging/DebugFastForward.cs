using Engine;

namespace Larkspur.Widgets;

/// <summary>Marks where a tester may skip ahead. It does nothing in the game.</summary>
public sealed class DebugFastForward : Component;
