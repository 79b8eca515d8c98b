using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;
using SkiaSharp;

namespace Engine;

/// <summary>Finds the pixels that a rotated or stretched picture covers, row by row, for code that writes them directly.</summary>
static unsafe class PixelRows
{
    /// <summary>The fraction bits of a position in the picture, which counts 65,536ths of a pixel.</summary>
    public const int Fraction = 16;

    public interface IPainter
    {
        /// <summary>The row's first pixel shows the picture at (u, v), and each further pixel adds (du, dv).</summary>
        void Paint(uint* row, int count, int u, int v, int du, int dv);
    }

    /// <param name="within">The part of the target that may change.</param>
    /// <param name="from">The part of the picture to draw; the painter never gets a position outside it.</param>
    /// <param name="toTarget">Maps the picture's pixels to the target's.</param>
    public static void Walk<T>(SKPixmap target, SKRectI within, SKRect from, in Matrix3x2 toTarget, T painter) where T : struct, IPainter
    {
        static int Fixed(float place) => (int)(place * (1 << Fraction));
        if (from.Width <= 0 || from.Height <= 0 || !Matrix3x2.Invert(toTarget, out var back)) return;
        var covered = Painter.ToSkia(toTarget).MapRect(from);
        within.Intersect(SKRectI.Create(target.Width, target.Height));
        int first = (int)MathF.Max(MathF.Floor(covered.Top), within.Top);
        int end = (int)MathF.Min(MathF.Ceiling(covered.Bottom), within.Bottom);
        var pixels = (byte*)target.GetPixels();
        long rowBytes = target.RowBytes;
        for (int y = first; y < end; y++)
        {
            var start = Vector2.Transform(new(0.5f, y + 0.5f), back);
            float low = within.Left, high = within.Right;
            Narrow(start.X, back.M11, from.Left, from.Right, ref low, ref high);
            Narrow(start.Y, back.M12, from.Top, from.Bottom, ref low, ref high);
            if (!(high > low)) continue;
            int x = (int)MathF.Ceiling(low), count = (int)MathF.Floor(high) - x;
            if (count <= 0) continue;
            var row = (uint*)(pixels + y * rowBytes) + x;
            painter.Paint(row, count, Fixed(start.X + x * back.M11), Fixed(start.Y + x * back.M12), Fixed(back.M11), Fixed(back.M12));
        }
    }

    /// <summary>
    /// Keeps the steps x for which start + x · step lies between two bounds, with a small margin for rounding errors.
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
}

/// <summary>
/// Draws a rotated picture onto pixels in memory, filtered and tinted. Several times faster than the canvas, which also blends all
/// the transparent pixels around a limb. The picture's outermost pixels aren't drawn.
/// </summary>
readonly unsafe struct SmoothRows : PixelRows.IPainter
{
    const int Fraction = PixelRows.Fraction, Whole = 256;

    readonly uint* pixels;
    readonly int width;

    /// <summary>The factors for the first and third, and the second and fourth component of a pixel, in 256ths.</summary>
    readonly Vector128<ushort> evenTint, oddTint;

    SmoothRows(SKPixmap picture, Color tint)
    {
        pixels = (uint*)picture.GetPixels();
        width = picture.RowBytes / sizeof(uint);
        var parts = AddedLight.Strength(tint, picture.ColorType);
        evenTint = Vector128.Create(parts[0] | (uint)parts[2] << 16).AsUInt16();
        oddTint = Vector128.Create(parts[1] | (uint)parts[3] << 16).AsUInt16();
    }

    public static void Draw(SKPixmap target, SKRectI within, SKPixmap picture, in Matrix3x2 toTarget, Color tint)
    {
        // Positions count from the centre of the first pixel, and each pixel is blended with its neighbours to the right and below.
        var fromMiddles = Matrix3x2.CreateTranslation(0.5f, 0.5f) * toTarget;
        PixelRows.Walk(target, within, SKRect.Create(picture.Width - 1, picture.Height - 1), fromMiddles, new SmoothRows(picture, tint));
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]      // the JIT's quick first tier is ten times slower
    public void Paint(uint* row, int count, int u, int v, int du, int dv)
    {
        var us = Vector128.Create(u) + Vector128.CreateSequence(0, du);
        var vs = Vector128.Create(v) + Vector128.CreateSequence(0, dv);
        int done = 0;
        for (; done + 4 <= count; done += 4, us += Vector128.Create(4 * du), vs += Vector128.Create(4 * dv)) PaintFour(row + done, us, vs);
        if (done == count) return;
        // The last few go through a buffer, whose unused places read the picture's first pixel.
        var isInside = Vector128.LessThan(Vector128<int>.Indices, Vector128.Create(count - done));
        Vector128<uint> last = default;
        long bytes = (count - done) * sizeof(uint);
        Buffer.MemoryCopy(row + done, &last, bytes, bytes);
        PaintFour((uint*)&last, us & isInside, vs & isInside);
        Buffer.MemoryCopy(&last, row + done, bytes, bytes);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    void PaintFour(uint* row, Vector128<int> us, Vector128<int> vs)
    {
        var at = (vs >> Fraction) * width + (us >> Fraction);
        uint* a = pixels + at[0], b = pixels + at[1], c = pixels + at[2], d = pixels + at[3];
        var (upperLeft, upperRight) = Pairs(a, b, c, d);
        var (lowerLeft, lowerRight) = Pairs(a + width, b + width, c + width, d + width);
        if ((upperLeft | upperRight | lowerLeft | lowerRight) == Vector128<ushort>.Zero) return;

        var (across, down) = (Share(us), Share(vs));
        var even = Mix(Mix(Even(upperLeft), Even(upperRight), across), Mix(Even(lowerLeft), Even(lowerRight), across), down);
        var odd = Mix(Mix(upperLeft >>> 8, upperRight >>> 8, across), Mix(lowerLeft >>> 8, lowerRight >>> 8, across), down);
        (even, odd) = (even * evenTint >>> 8, odd * oddTint >>> 8);
        var alpha = odd.AsUInt32() >>> 16;
        var left = Vector128.Create((ushort)Whole) - (alpha | alpha << 16).AsUInt16();
        var before = Vector128.Load(row).AsUInt16();
        even += Even(before) * left >>> 8;
        odd += (before >>> 8) * left >>> 8;
        Vector128.Store((even | odd << 8).AsUInt32(), row);
    }

    /// <summary>Four pixels, and the four to the right of them.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static (Vector128<ushort>, Vector128<ushort>) Pairs(uint* a, uint* b, uint* c, uint* d)
    {
        static ulong Two(uint* first) => Unsafe.ReadUnaligned<ulong>(first);
        Vector128<ulong> front = Vector128.Create(Two(a), Two(b)), back = Vector128.Create(Two(c), Two(d));
        return (Vector128.Narrow(front, back).AsUInt16(), Vector128.Narrow(front >>> 32, back >>> 32).AsUInt16());
    }

    /// <summary>How far each position lies towards the next pixel, in 256ths, once for each half of a pixel.</summary>
    static Vector128<ushort> Share(Vector128<int> places)
    {
        var share = places >>> (Fraction - 8) & Vector128.Create(Whole - 1);
        return (share | share << 16).AsUInt16();
    }

    static Vector128<ushort> Even(Vector128<ushort> parts) => parts & Vector128.Create((ushort)0xFF);

    static Vector128<ushort> Mix(Vector128<ushort> from, Vector128<ushort> to, Vector128<ushort> share) =>
        (from << 8) + (to - from) * share >>> 8;
}
