namespace Engine;

/// <summary>A value of a template that whoever uses it may set by name.</summary>
/// <param name="Target">The component that has the field, or the object whose own attribute is offered.</param>
/// <param name="Field">The component's field, or an attribute of objects such as "active".</param>
sealed record TemplateOffer(string Name, EngineObject Target, string Field)
{
    public SceneObject Object => Target as SceneObject ?? ((Component)Target).Object;
}
