namespace Larkspur.Environment;

/// <summary>Names the compile-time symbol that turns a feature on.</summary>
[AttributeUsage(AttributeTargets.Field, Inherited = false)]
public sealed class FeatureSymbolDefinitionAttribute(string _defineSymbol, string _tooltip = "", string _name = "") : Attribute
{
    public string DefineSymbol { get; } = _defineSymbol;
    public string Tooltip { get; } = _tooltip;
    public string Name { get; } = _name;
}
