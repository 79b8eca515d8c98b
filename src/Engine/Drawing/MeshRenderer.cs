using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Shows a mesh in the space of its object.</summary>
public sealed class MeshRenderer : Visual
{
    static readonly SKPaint paint = new() { IsAntialias = true };

    public Mesh? Mesh;

    protected internal override void Paint(Painter painter)
    {
        if (Mesh == null || Mesh.Triangles.Count < 3) return;
        var points = new SKPoint[Mesh.Triangles.Count / 3 * 3];
        var colors = new SKColor[points.Length];
        for (int i = 0; i < points.Length; i++)
        {
            int point = Mesh.Triangles[i];
            var color = (point < Mesh.Colors.Count ? Mesh.Colors[point] : Color.White) * Color;
            color.a *= painter.Opacity;
            points[i] = new(Mesh.Points[point].X, -Mesh.Points[point].Y);
            colors[i] = color.ToSkia();
        }
        paint.BlendMode = Material.OrNull()?.Blend == Blend.Add ? SKBlendMode.Plus : SKBlendMode.SrcOver;
        using var vertices = SKVertices.CreateCopy(SKVertexMode.Triangles, points, colors);
        painter.Canvas.DrawVertices(vertices, SKBlendMode.Modulate, paint);
    }
}

/// <summary>Coloured triangles between points.</summary>
public sealed class Mesh : SettingsAsset
{
    public List<Vector2> Points = [];

    /// <summary>One for each point; missing ones are white.</summary>
    public List<Color> Colors = [];

    /// <summary>Three point indices per triangle.</summary>
    public List<int> Triangles = [];
}
