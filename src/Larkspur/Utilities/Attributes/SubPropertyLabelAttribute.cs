namespace Larkspur.Utilities;

/// <summary>Names the member by which the entries of a list are labelled for authors.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SubPropertyLabelAttribute(string _subProperty) : Attribute
{
    public string SubProperty { get; } = _subProperty;
}
