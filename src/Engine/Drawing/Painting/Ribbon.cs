using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// A band along points, with a width and colour at each, and soft edges. Reuses its memory, and takes a single draw call.
/// </summary>
sealed class Ribbon
{
    const int Across = 4;       // clear edge, full, full, clear edge

    SKPoint[] corners = [];
    SKColor[] colors = [];
    ushort[] triangles = [];
    int points;

    public void Begin(int points)
    {
        this.points = points;
        // The arrays are always drawn whole, so they grow in steps, and unused triangles have no area.
        int capacity = (points + 15) / 16 * 16;
        if (corners.Length == capacity * Across) return;
        corners = new SKPoint[capacity * Across];
        colors = new SKColor[capacity * Across];
        triangles = new ushort[Math.Max(0, capacity - 1) * (Across - 1) * 6];
        int at = 0;
        for (int i = 0; i < capacity - 1; i++)
            for (int k = 0; k < Across - 1; k++)
            {
                int a = i * Across + k, b = a + Across;
                foreach (int corner in (ReadOnlySpan<int>)[a, a + 1, b, b, a + 1, b + 1]) triangles[at++] = (ushort)corner;
            }
    }

    /// <param name="across">A unit vector perpendicular to the ribbon.</param>
    /// <param name="edge">The width of the soft edge, in the same units.</param>
    public void Set(int index, Vector2 place, Vector2 across, float width, float edge, Color color)
    {
        var inner = across * Math.Max(width / 2 - edge / 2, 0);
        var outer = across * (width / 2 + edge / 2);
        int at = index * Across;
        corners[at] = Down(place - outer);
        corners[at + 1] = Down(place - inner);
        corners[at + 2] = Down(place + inner);
        corners[at + 3] = Down(place + outer);
        var full = color.ToSkia();
        colors[at] = colors[at + 3] = full.WithAlpha(0);
        colors[at + 1] = colors[at + 2] = full;
    }

    static SKPoint Down(Vector2 point) => new(point.X, -point.Y);

    public void Paint(SKCanvas canvas, SKPaint paint)
    {
        if (points < 2) return;
        for (int i = points * Across; i < corners.Length; i++)
        {
            corners[i] = corners[(points - 1) * Across + i % Across];
            colors[i] = default;
        }
        // Disposed of right away: the canvas's own shorthand would leave a copy of every trail to the finalizer in every frame.
        using var vertices = SKVertices.CreateCopy(SKVertexMode.Triangles, corners, null, colors, triangles);
        canvas.DrawVertices(vertices, SKBlendMode.Modulate, paint);
    }
}
