using Engine;

namespace Larkspur.Utilities;

/// <summary>The common base of the game's components.</summary>
public abstract class BaseBehaviour : Component
{
    protected override void Start() { }

    protected override void OnDestroy() { }
}
