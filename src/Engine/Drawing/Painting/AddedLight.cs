using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Adds one picture's light to the pixels of another. The drawing library is thirty times slower at this than at covering pixels,
/// and a bomb's glow fills half the screen.
/// </summary>
static unsafe class AddedLight
{
    const int Fraction = PixelRows.Fraction;

    readonly struct Rows(SKPixmap light, Vector128<ushort> strength) : PixelRows.IPainter
    {
        readonly uint* pixels = (uint*)light.GetPixels();
        readonly int width = light.RowBytes / sizeof(uint);

        public void Paint(uint* row, int count, int u, int v, int du, int dv) => AddRow(row, count, pixels, width, u, v, du, dv, strength);
    }

    /// <param name="within">The part of the target that may change.</param>
    /// <param name="from">The part of the picture to add.</param>
    /// <param name="toTarget">Maps the picture's pixels to the target's. Each target pixel takes the light of the nearest one.</param>
    public static void Add(SKPixmap target, SKRectI within, SKPixmap light, SKRect from, in Matrix3x2 toTarget, Color tint)
    {
        // Rounding errors must never lead beyond the picture's own pixels.
        from.Intersect(SKRect.Create(light.Width, light.Height));
        PixelRows.Walk(target, within, from, toTarget, new Rows(light, Strength(tint, light.ColorType)));
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]      // the JIT's quick first tier is ten times slower
    static void AddRow(uint* row, int count, uint* pixels, int width, int u, int v, int du, int dv, Vector128<ushort> strength)
    {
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
        {
            var one = Vector128.CreateScalar(pixels[(v >> Fraction) * width + (u >> Fraction)]);
            row[i] = Sum(Vector128.CreateScalar(row[i]), one, strength).ToScalar();
        }
    }

    static Vector128<uint> Sum(Vector128<uint> before, Vector128<uint> light, Vector128<ushort> strength)
    {
        var (low, high) = Vector128.Widen(light.AsByte());
        var dimmed = Vector128.Narrow(low * strength >>> 8, high * strength >>> 8);
        return Vector128.AddSaturate(before.AsByte(), dimmed).AsUInt32();
    }

    /// <summary>The factor for each component of two neighbouring pixels, in 256ths.</summary>
    public static Vector128<ushort> Strength(Color tint, SKColorType order)
    {
        ushort Part(float part) => (ushort)(Math.Clamp(part, 0, 1) * Math.Clamp(tint.a, 0, 1) * 256 + 0.5f);
        ushort red = Part(tint.r), green = Part(tint.g), blue = Part(tint.b), alpha = Part(1);
        if (order == SKColorType.Bgra8888) (red, blue) = (blue, red);
        return Vector128.Create(red, green, blue, alpha, red, green, blue, alpha);
    }
}

/// <summary>A cache of colour filters that multiply by a colour.</summary>
static class TintFilters
{
    const int Most = 256;

    static readonly Dictionary<uint, SKColorFilter> kept = [];

    public static SKColorFilter Find(SKColor color)
    {
        if (kept.TryGetValue((uint)color, out var filter)) return filter;
        if (kept.Count >= Most) kept.Clear();       // paints may still use some: the GC frees them
        return kept[(uint)color] = SKColorFilter.CreateBlendMode(color, SKBlendMode.Modulate);
    }
}
