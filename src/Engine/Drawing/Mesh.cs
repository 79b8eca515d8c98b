using System.Numerics;

namespace Engine;

/// <summary>Coloured triangles between points.</summary>
public sealed class Mesh : SettingsAsset
{
    public List<Vector2> Points = [];

    /// <summary>One for each point; missing ones are white.</summary>
    public List<Color> Colors = [];

    /// <summary>Three numbers of points for each triangle.</summary>
    public List<int> Triangles = [];
}
