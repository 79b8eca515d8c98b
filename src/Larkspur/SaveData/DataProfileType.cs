using Engine;

namespace Larkspur.SaveData;

/// <summary>Names a class of profiles, among the game's own classes only.</summary>
public sealed class DataProfileType
{
    static readonly string[] versionMarkers = [", Version=", ", Culture=", ", PublicKeyToken="];

    [Authored] string typeName = "";
    Type? type;

    /// <summary>Null when no profile class has the name.</summary>
    [NotAuthored] public Type? Type
    {
        get => type ??= TypeCatalogue.Types.FirstOrDefault(candidate => typeof(DataProfile).IsAssignableFrom(candidate) && MinifyTypeAssemblyName(candidate) == typeName);
        set
        {
            if (value != null && !typeof(DataProfile).IsAssignableFrom(value)) throw new ArgumentException($"{value.Name} can't be assigned, doesn't inherit from DataProfile");
            type = value;
            typeName = MinifyTypeAssemblyName(value);
        }
    }

    /// <summary>The class's full name and its assembly's, without versions.</summary>
    public static string MinifyTypeAssemblyName(Type? _type)
    {
        string name = _type?.AssemblyQualifiedName ?? "";
        int end = versionMarkers.Select(marker => name.IndexOf(marker, StringComparison.Ordinal)).Where(at => at >= 0).DefaultIfEmpty(name.Length).Min();
        return name[..end];
    }

    public static implicit operator Type?(DataProfileType _type) => _type.Type;
    public static implicit operator DataProfileType(Type? _type) => new() { Type = _type };
}
