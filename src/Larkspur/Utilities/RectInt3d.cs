using Engine;

namespace Larkspur.Utilities;

/// <summary>A box with integer coordinates.</summary>
public record struct RectInt3d(Int3 Min, Int3 Max)
{
    public readonly Int3 Size => Max - Min;
}
