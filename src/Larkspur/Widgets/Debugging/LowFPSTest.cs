using Engine;

namespace Larkspur.Widgets;

/// <summary>Counts runs of a test at few frames a second. It does nothing in the game.</summary>
public sealed class LowFPSTest : Component
{
    public int iterationCount = 300;
}
