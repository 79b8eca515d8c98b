namespace Engine;

public static class ComponentExtensions
{
    /// <summary>Copies the object that carries this component, and gives the copy's component of the same place.</summary>
    /// <inheritdoc cref="SceneObject.Instantiate"/>
    public static T Instantiate<T>(this T original, SceneObject? parent = null, bool inactive = false) where T : Component
    {
        int place = original.Object.Components.TakeWhile(c => !ReferenceEquals(c, original)).Count();
        return (T)original.Object.Instantiate(parent, inactive).Components[place];
    }
}
