using System.Numerics;

namespace Larkspur.Utilities;

/// <summary>The field may stay without a value; checks of content skip it.</summary>
[AttributeUsage(AttributeTargets.Field)]
public class IgnoreValidationAttribute : Attribute;

/// <summary>The range in which an author may set a field.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MinMaxRangeAttribute(float _min, float _max) : Attribute
{
    /// <summary>x is the smallest value, y the largest.</summary>
    public Vector2 MinMaxBounds { get; } = new(_min, _max);
}

/// <summary>The text field names a tag of scene objects.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ObjectTagAttribute : Attribute;

/// <summary>The number names a layer.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class PhysicsLayerAttribute : Attribute;

/// <summary>Authors see the field but don't change it.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ReadOnlyAttribute : Attribute;

/// <summary>Authors don't change the field while the game runs.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ReadOnlyDuringPlayAttribute : Attribute;

/// <summary>Names the member by which the entries of a list are labelled for authors.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SubPropertyLabelAttribute(string _subProperty) : Attribute
{
    public string SubProperty { get; } = _subProperty;
}
