namespace Engine;

/// <summary>Moves a component class before (negative) or after all others in each per-frame callback.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class UpdateOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}
