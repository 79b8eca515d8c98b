namespace Veyra.Core;

/// <summary>Base of components that have something to do when they wake.</summary>
public abstract class SceneBehaviour_Validated : Component
{
    protected sealed override void Awake() => Awake_Validated();

    /// <summary>Override this to set the component up, and to check the references that the template must contain.</summary>
    protected virtual void Awake_Validated() { }
}
