namespace Veyra.Core;

/// <summary>Base of components that have something to do when they wake.</summary>
public abstract class SceneBehaviour_Validated : Component
{
    protected sealed override void Awake() => Awake_Validated();

    /// <summary>The place to set up, and to check what the template has to name.</summary>
    protected virtual void Awake_Validated() { }
}
