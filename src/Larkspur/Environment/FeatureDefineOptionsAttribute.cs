namespace Larkspur.Environment;

/// <summary>Marks an enumeration of features that a build may turn on.</summary>
[AttributeUsage(AttributeTargets.Enum, Inherited = false)]
public sealed class FeatureDefineOptionsAttribute(string _tooltip = "", string _name = "") : Attribute
{
    public string Tooltip { get; } = _tooltip;
    public string Name { get; } = _name;
}
