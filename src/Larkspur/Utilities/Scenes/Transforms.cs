using Engine;

namespace Larkspur.Utilities;

public static class Transforms
{
    /// <summary>The names from the root down, joined by "/". Stored preferences hold such paths.</summary>
    public static string GetFullName(this Transform? _transform) => _transform is null ? ""
        : _transform.Parent is null ? _transform.Object.Name
        : $"{GetFullName(_transform.Parent)}/{_transform.Object.Name}";

    public static string GetFullName(this SceneObject? _object) => GetFullName(_object?.Transform);
}
