using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

/// <summary>How far a material's picture is shifted, in fractions of the picture.</summary>
static class TextureOffset
{
    /// <summary>The shader that shifts pictures and lets them come round.</summary>
    const string Scroll = "Scroll";

    /// <summary>A material for this visual alone, which can shift its picture.</summary>
    public static Material MakeOwn(Visual visual) => visual.Material = visual.Material.OrNull()?.Copy() ?? new Material(Scroll);

    /// <param name="texture">The picture's name; empty for the main one.</param>
    public static Vector2 Get(Material material, string texture) => new(material.GetFloat(texture + "_OffsetX"), material.GetFloat(texture + "_OffsetY"));

    public static void Set(Material material, string texture, Vector2 offset)
    {
        material.SetFloat(texture + "_OffsetX", offset.X);
        material.SetFloat(texture + "_OffsetY", offset.Y);
    }

    /// <summary>Takes whole pictures off wherever there is movement; what went backwards stays below 0.</summary>
    public static Vector2 Wrap(Vector2 offset, Vector2 speed) =>
        new(speed.X == 0 ? offset.X : offset.X % 1, speed.Y == 0 ? offset.Y : offset.Y % 1);
}
