using Engine;

namespace Larkspur.Widgets;

/// <summary>Ready-made copies of one effect, used in turn.</summary>
public sealed class FXPool
{
    public FXTypes fXType;
    public SceneObject template = null!;
    public int poolSize = 10;

    /// <summary>Whether its effects move along with whatever they were made for.</summary>
    public bool followsTarget;

    [NotAuthored] public int currentIndex;
    [NotAuthored] public FXPoolObject[] objects = [];
}
