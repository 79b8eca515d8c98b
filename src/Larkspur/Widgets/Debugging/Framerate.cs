using Engine;

namespace Larkspur.Widgets;

/// <summary>Marks where the number of frames a second is shown to testers. It does nothing in the game.</summary>
public sealed class Framerate : Component;
