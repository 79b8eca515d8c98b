using Engine;

namespace Larkspur.GameFramework;

/// <summary>A service class by its full name, as settings name it. Only the game's own classes are found.</summary>
public readonly struct ServiceType(string? typeName) : IEquatable<ServiceType>
{
    public static readonly ServiceType None;

    readonly string? typeName = typeName;

    /// <summary>The class; null when the game has none of this name.</summary>
    public Type? Type
    {
        get
        {
            string? name = typeName;
            return IsEmpty ? null : TypeCatalogue.Types.FirstOrDefault(t => t.FullName == name);
        }
    }

    bool IsEmpty => string.IsNullOrWhiteSpace(typeName);

    public static ServiceType Parse(string typeName) => new(typeName);

    public static bool operator ==(ServiceType left, ServiceType right) => left.typeName == right.typeName || left.IsEmpty && right.IsEmpty;

    public static bool operator !=(ServiceType left, ServiceType right) => !(left == right);

    public bool Equals(ServiceType other) => this == other;

    public override bool Equals(object? obj) => obj is ServiceType other && this == other;

    public override int GetHashCode() => IsEmpty ? 0 : typeName!.GetHashCode();

    public override string ToString() => IsEmpty ? "<None>" : Type?.FullName ?? $"<Not Found> ({typeName})";
}
