using Engine;

namespace Content.Benchmarks;

/// <summary>What a screen's own component mostly holds: references to its objects, and operations for its buttons.</summary>
public sealed class ScreenPanel : Component
{
    public Label title = null!;
    public SceneObject rows = null!;

    public int Chosen { get; private set; }

    public void Choose(int row) => Chosen = row;
}
