using System.Numerics;
using System.Runtime.Intrinsics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Adds the light of one picture to the pixels of another. The drawing library takes thirty times as long for this as for
/// covering pixels, and a bomb's glow fills half of the screen.
/// </summary>
static unsafe class AddedLight
{
    /// <summary>Places in the picture are counted in 65,536ths of a pixel.</summary>
    const int Fraction = 16;

    /// <param name="within">The part of the target that may change.</param>
    /// <param name="from">The part of the picture that shines.</param>
    /// <param name="toTarget">From the picture's pixels to those of the target. Each pixel takes the light of the nearest one.</param>
    public static void Add(SKPixmap target, SKRectI within, SKPixmap light, SKRect from, in Matrix3x2 toTarget, Color tint)
    {
        if (!Matrix3x2.Invert(toTarget, out var toLight)) return;
        // Never beyond the picture's own pixels, whatever the sums leave over.
        float left = MathF.Max(from.Left, 0), top = MathF.Max(from.Top, 0);
        float right = MathF.Min(from.Right, light.Width), bottom = MathF.Min(from.Bottom, light.Height);
        Vector2 a = Vector2.Transform(new(left, top), toTarget), b = Vector2.Transform(new(right, top), toTarget);
        Vector2 c = Vector2.Transform(new(left, bottom), toTarget), d = Vector2.Transform(new(right, bottom), toTarget);
        int first = (int)MathF.Max(MathF.Floor(MathF.Min(MathF.Min(a.Y, b.Y), MathF.Min(c.Y, d.Y))), MathF.Max(within.Top, 0));
        int end = (int)MathF.Min(MathF.Ceiling(MathF.Max(MathF.Max(a.Y, b.Y), MathF.Max(c.Y, d.Y))), Math.Min(within.Bottom, target.Height));
        var strength = Strength(tint, light.ColorType);
        for (int y = first; y < end; y++)
        {
            var start = Vector2.Transform(new(0.5f, y + 0.5f), toLight);
            float low = Math.Max(within.Left, 0), high = Math.Min(within.Right, target.Width);
            Narrow(start.X, toLight.M11, left, right, ref low, ref high);
            Narrow(start.Y, toLight.M12, top, bottom, ref low, ref high);
            int x = (int)MathF.Ceiling(low), count = (int)MathF.Floor(high) - x;
            if (count <= 0) continue;
            var row = (uint*)((byte*)target.GetPixels() + (long)y * target.RowBytes) + x;
            AddRow(row, count, light, start.X + x * toLight.M11, start.Y + x * toLight.M12, toLight.M11, toLight.M12, strength);
        }
    }

    /// <summary>
    /// Keeps the steps x for which start + x · step lies between two bounds, a hair away from them, as sums of steps are not exact.
    /// </summary>
    static void Narrow(float start, float step, float from, float to, ref float low, ref float high)
    {
        const float hair = 0.1f;
        (from, to) = (from + hair, to - hair);
        if (MathF.Abs(step) < 1e-7f)
        {
            if (start < from || start > to) high = low;
            return;
        }
        float one = (from - start) / step, other = (to - start) / step;
        low = MathF.Max(low, MathF.Min(one, other));
        high = MathF.Min(high, MathF.Max(one, other) + 1);
    }

    static void AddRow(uint* row, int count, SKPixmap light, float x, float y, float stepX, float stepY, Vector128<ushort> strength)
    {
        var pixels = (uint*)light.GetPixels();
        int width = light.RowBytes / sizeof(uint);
        // The last pixel's place lies within the picture, and so do all between.
        int u = (int)(x * (1 << Fraction)), v = (int)(y * (1 << Fraction)), du = (int)(stepX * (1 << Fraction)), dv = (int)(stepY * (1 << Fraction));
        int i = 0;
        for (; i + 4 <= count; i += 4, u += 4 * du, v += 4 * dv)
        {
            var four = Vector128.Create(
                pixels[(v >> Fraction) * width + (u >> Fraction)],
                pixels[(v + dv >> Fraction) * width + (u + du >> Fraction)],
                pixels[(v + 2 * dv >> Fraction) * width + (u + 2 * du >> Fraction)],
                pixels[(v + 3 * dv >> Fraction) * width + (u + 3 * du >> Fraction)]);
            if (four != Vector128<uint>.Zero) Vector128.Store(Sum(Vector128.Load(row + i), four, strength), row + i);
        }
        for (; i < count; i++, u += du, v += dv)
            row[i] = Sum(Vector128.CreateScalar(row[i]), Vector128.CreateScalar(pixels[(v >> Fraction) * width + (u >> Fraction)]),
                strength).ToScalar();
    }

    static Vector128<uint> Sum(Vector128<uint> before, Vector128<uint> light, Vector128<ushort> strength)
    {
        var (low, high) = Vector128.Widen(light.AsByte());
        var dimmed = Vector128.Narrow(low * strength >>> 8, high * strength >>> 8);
        return Vector128.AddSaturate(before.AsByte(), dimmed).AsUInt32();
    }

    /// <summary>What each part of two neighbouring pixels is multiplied by, in 256ths.</summary>
    static Vector128<ushort> Strength(Color tint, SKColorType order)
    {
        ushort Part(float part) => (ushort)(Math.Clamp(part, 0, 1) * Math.Clamp(tint.a, 0, 1) * 256 + 0.5f);
        ushort red = Part(tint.r), green = Part(tint.g), blue = Part(tint.b), alpha = Part(1);
        if (order == SKColorType.Bgra8888) (red, blue) = (blue, red);
        return Vector128.Create(red, green, blue, alpha, red, green, blue, alpha);
    }
}

/// <summary>Colour filters that multiply by a colour, kept for as long as about so many are in use.</summary>
static class TintFilters
{
    const int Most = 256;

    static readonly Dictionary<uint, SKColorFilter> kept = [];

    public static SKColorFilter Find(SKColor color)
    {
        if (kept.TryGetValue((uint)color, out var filter)) return filter;
        if (kept.Count >= Most) kept.Clear();       // paints may still hold some: the collector frees them
        return kept[(uint)color] = SKColorFilter.CreateBlendMode(color, SKBlendMode.Modulate);
    }
}
