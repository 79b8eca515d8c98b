using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using SkiaSharp;

namespace Engine;

/// <summary>One picture rendered at one size, with what the GPU or the CPU needs to draw it fast.</summary>
sealed class Raster(SKImage pixels, float width, float height, bool ownsPixels) : IDisposable
{
    const int MostTints = 32, MostMaterials = 8;

    readonly Dictionary<uint, (SKImage Pixels, int LastUsed)> tinted = [];
    readonly Dictionary<Material, (Raster Shaded, int Version)> shaded = [];
    readonly long ownBytes = 4L * pixels.Width * pixels.Height;
    SKImage? texture;
    BentPixels? bent;
    SKPixmap? map;
    bool? hasClearEdge;

    public SKImage Pixels { get; } = pixels;

    /// <summary>The size it was made for, which <see cref="Pixels"/> has rounded to whole numbers.</summary>
    public float Width { get; } = width;

    public float Height { get; } = height;

    /// <summary>The frame in which it was last drawn.</summary>
    public int LastUsed { get; set; } = Rasters.Frame;

    /// <summary>The atlas page it is on, if any.</summary>
    public AtlasPage? Page { get; set; }

    public SKPointI PlaceOnPage { get; set; }

    /// <summary>Including its tinted, shaded and transformed copies, each assumed to be as large as itself.</summary>
    public long Bytes => ownBytes * ((ownsPixels ? 1 : 0) + tinted.Count + shaded.Count + (bent?.Count ?? 0));

    /// <summary>Whether its outermost pixels are as good as transparent, so that its edge needs no smoothing when it is rotated.</summary>
    public bool HasClearEdge => hasClearEdge ??= FindClearEdge();

    /// <summary>The picture in GPU memory.</summary>
    public SKImage Texture => texture ??= TextureAtlas.Upload(Pixels);

    /// <summary>Its pixels in memory; null if they can't be read there.</summary>
    public SKPixmap? Map => map ??= Pixels.PeekPixels();

    /// <summary>The picture in other shapes, for the CPU.</summary>
    public BentPixels Bent => bent ??= new();

    /// <summary>The picture multiplied by a colour, cached for the CPU, which is slow at tinting while it draws.</summary>
    public SKImage Tinted(Color tint)
    {
        var color = tint.WithAlpha(1).ToSkia();
        if (tinted.TryGetValue((uint)color, out var known))
        {
            if (known.LastUsed != Rasters.Frame) tinted[(uint)color] = known with { LastUsed = Rasters.Frame };
            return known.Pixels;
        }
        if (tinted.Count >= MostTints) DropOldTints();
        using var copy = new SKBitmap(new SKImageInfo(Pixels.Width, Pixels.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        Pixels.ReadPixels(copy.Info, copy.GetPixels());
        Multiply(MemoryMarshal.Cast<byte, uint>(copy.GetPixelSpan()), AddedLight.Strength(Color.FromSkia(color), copy.ColorType));
        copy.SetImmutable();      // so the image shares its memory
        var image = SKImage.FromBitmap(copy);
        tinted[(uint)color] = (image, Rasters.Frame);
        return image;
    }

    /// <summary>
    /// The picture with a material's shader applied, cached for the CPU, which runs shaders slowly. The shader must only change colours.
    /// </summary>
    public Raster In(Material material)
    {
        if (shaded.TryGetValue(material, out var known) && known.Version == material.Version)
        {
            known.Shaded.LastUsed = Rasters.Frame;
            return known.Shaded;
        }
        known.Shaded?.Dispose();
        if (shaded.Count >= MostMaterials) DropOldMaterials();
        using var surface =
            SKSurface.Create(new SKImageInfo(Pixels.Width, Pixels.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        var place = SKRect.Create(Pixels.Width, Pixels.Height);
        using var picture = Shader.Stretch(Pixels, place, place);
        using var colours = Shader.Find(material.Shader).With(material, picture, null, place);
        using var paint = new SKPaint { Shader = colours, BlendMode = SKBlendMode.Src };
        surface.Canvas.DrawRect(place, paint);
        var made = new Raster(surface.Snapshot(), Width, Height, ownsPixels: true);
        shaded[material] = (made, material.Version);
        return made;
    }

    /// <summary>The drawing library is thirty times slower, and a popup's shadow is nearly as large as the screen.</summary>
    /// <param name="strength">For each component of two pixels, in 256ths.</param>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static void Multiply(Span<uint> pixels, Vector128<ushort> strength)
    {
        var fours = MemoryMarshal.Cast<uint, Vector128<uint>>(pixels);
        foreach (ref var four in fours) four = Multiply(four, strength);
        foreach (ref uint one in pixels[(4 * fours.Length)..]) one = Multiply(Vector128.CreateScalar(one), strength).ToScalar();
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static Vector128<uint> Multiply(Vector128<uint> four, Vector128<ushort> strength)
    {
        var (low, high) = Vector128.Widen(four.AsByte());
        var half = Vector128.Create((ushort)128);
        return Vector128.Narrow(low * strength + half >>> 8, high * strength + half >>> 8).AsUInt32();
    }

    void DropOldMaterials()
    {
        foreach (var (material, (old, _)) in shaded.ToArray())
            if (old.LastUsed != Rasters.Frame && shaded.Remove(material)) old.Dispose();
    }

    bool FindClearEdge()
    {
        const int faint = 24;       // of 255: no visible step
        if (Map is not { } pixels) return false;
        int right = pixels.Width - 1, bottom = pixels.Height - 1;
        for (int x = 0; x <= right; x++)
            if (pixels.GetPixelColor(x, 0).Alpha > faint || pixels.GetPixelColor(x, bottom).Alpha > faint) return false;
        for (int y = 0; y <= bottom; y++)
            if (pixels.GetPixelColor(0, y).Alpha > faint || pixels.GetPixelColor(right, y).Alpha > faint) return false;
        return true;
    }

    void DropOldTints()
    {
        foreach (var (color, (image, lastUsed)) in tinted.ToArray())
        {
            if (lastUsed == Rasters.Frame) continue;
            tinted.Remove(color);
            image.Dispose();
        }
    }

    public void DropTexture()
    {
        if (!ReferenceEquals(texture, Pixels)) texture?.Dispose();       // pixels on the GPU are their own texture
        texture = null;
        Page = null;
    }

    public void Dispose()
    {
        DropTexture();
        bent?.Dispose();
        map?.Dispose();
        foreach (var (image, _) in tinted.Values) image.Dispose();
        foreach (var (other, _) in shaded.Values) other.Dispose();
        tinted.Clear();
        shaded.Clear();
        if (ownsPixels) Pixels.Dispose();
    }
}
