using System.Numerics;

namespace Larkspur.Utilities;

/// <summary>The range in which an author may set a field.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MinMaxRangeAttribute(float _min, float _max) : Attribute
{
    /// <summary>x is the smallest value, y the largest.</summary>
    public Vector2 MinMaxBounds { get; } = new(_min, _max);
}
