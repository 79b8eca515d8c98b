using Engine;

namespace Larkspur.Utilities;

/// <summary>The common base of the game's components.</summary>
public abstract class BaseBehaviour : Component
{
    protected override void Start() { }

    protected override void OnDestroy() { }
}

/// <summary>A record whose public fields name parts of a template, so that each copy of the template gets such a record too.</summary>
public interface InstantiatableStructure
{
    SceneObject InstantiatableTemplate { get; }
}
