using System.Numerics;

namespace Larkspur.Utilities;

/// <summary>Marks a field that may have no value; content checks skip it.</summary>
[AttributeUsage(AttributeTargets.Field)]
public class IgnoreValidationAttribute : Attribute;

/// <summary>The range of values that authors can choose for a field.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MinMaxRangeAttribute(float _min, float _max) : Attribute
{
    /// <summary>x is the smallest value, y the largest.</summary>
    public Vector2 MinMaxBounds { get; } = new(_min, _max);
}

/// <summary>Marks a text field that names a tag of scene objects.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ObjectTagAttribute : Attribute;

/// <summary>Marks the number of a layer.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class PhysicsLayerAttribute : Attribute;

/// <summary>Marks a field that authors can see but not change.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ReadOnlyAttribute : Attribute;

/// <summary>Marks a field that authors can't change while the game runs.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ReadOnlyDuringPlayAttribute : Attribute;

/// <summary>Names the member that labels the entries of a list for authors.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SubPropertyLabelAttribute(string _subProperty) : Attribute
{
    public string SubProperty { get; } = _subProperty;
}
