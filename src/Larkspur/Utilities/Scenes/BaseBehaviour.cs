using Engine;

namespace Larkspur.Utilities;

/// <summary>The common base of the game's components.</summary>
public abstract class BaseBehaviour : Component
{
    protected override void Start() { }

    protected override void OnDestroy() { }
}

/// <summary>A record whose public fields refer to parts of a template, so that each copy of the template can have its own record.</summary>
public interface InstantiatableStructure
{
    SceneObject InstantiatableTemplate { get; }
}
