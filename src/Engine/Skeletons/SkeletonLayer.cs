using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>A picture in its colour and its place on a bone.</summary>
/// <param name="Seam">Where it is split in two, if at all: the right half then goes to the second place.</param>
/// <param name="Version">The material's version: a changed material needs new pixels.</param>
readonly record struct SkeletonPiece(
    SkeletonPicture Picture, Color? Ink, Matrix3x2 Place, Matrix3x2 SecondPlace, float? Seam, Material? Material, int Version);

/// <summary>Pieces that move together, and are rasterised together.</summary>
sealed class SkeletonLayer : Picture
{
    /// <summary>In canvas units. A transparent edge keeps it smooth when it rotates.</summary>
    const float Margin = 4;

    readonly SkeletonPiece[] pieces;
    readonly List<(SKPicture Shapes, SKMatrix Place, SKRect Covered, bool IsHalf, Tone? Tone)> drawings = [];

    public SkeletonLayer(SkeletonPiece[] pieces)
    {
        this.pieces = pieces;
        Name = pieces[0].Picture.Address;
        foreach (var (picture, ink, place, secondPlace, seam, material, _) in pieces)
        {
            var tone = material is { Shader.Length: > 0, OnlyColours: true }
                ? new Tone(Shader.Find(material.Shader), material.Copy())
                : null;
            var all = SKRect.Inflate(picture.Bounds, Margin, Margin);
            if (seam is { } cut)
            {
                Add(picture.In(ink), place, all with { Right = cut }, isHalf: true, tone);
                Add(picture.In(ink), secondPlace, all with { Left = cut }, isHalf: true, tone);
            }
            else Add(picture.In(ink), place, all, isHalf: false, tone);
        }
    }

    /// <summary>The area of the canvas that it covers.</summary>
    public SKRect Bounds { get; private set; }

    /// <summary>When its renderer last needed it, by the renderer's own count.</summary>
    public int LastShown { get; set; }

    public override Vector2 Size => new(Bounds.Width, Bounds.Height);

    public override bool IsVector => true;

    public bool Shows(ReadOnlySpan<SkeletonPiece> wanted) => wanted.SequenceEqual(pieces);

    /// <summary>Draws its shapes, in the space of the figure's canvas.</summary>
    public void Draw(SKCanvas canvas)
    {
        foreach (var (shapes, place, covered, isHalf, tone) in drawings)
        {
            canvas.Save();
            canvas.Concat(in place);
            if (isHalf) canvas.ClipRect(covered);
            if (tone is null) canvas.DrawPicture(shapes);
            else tone.Draw(canvas, shapes, covered);
            canvas.Restore();
        }
    }

    internal override SKImage Render(int width, int height)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul))
            ?? throw new InvalidOperationException($"There is no memory for {Name} at {width}x{height}.");
        surface.Canvas.Clear(SKColors.Transparent);
        surface.Canvas.Scale(width / Bounds.Width, height / Bounds.Height);
        surface.Canvas.Translate(-Bounds.Left, -Bounds.Top);
        Draw(surface.Canvas);
        return surface.Snapshot();
    }

    void Add(SKPicture shapes, Matrix3x2 place, SKRect covered, bool isHalf, Tone? tone)
    {
        var matrix = Painter.ToSkia(place);
        drawings.Add((shapes, matrix, covered, isHalf, tone));
        Bounds = Bounds.IsEmpty ? matrix.MapRect(covered) : SKRect.Union(Bounds, matrix.MapRect(covered));
    }
}

/// <summary>A material of its own, as layers are drawn on other threads.</summary>
sealed record Tone(Shader Shader, Material Material)
{
    /// <summary>Draws shapes through the shader, which needs them as pixels, at the canvas's resolution there.</summary>
    public void Draw(SKCanvas canvas, SKPicture shapes, SKRect covered)
    {
        var space = canvas.TotalMatrix;
        float scale = MathF.Sqrt(MathF.Abs(space.ScaleX * space.ScaleY - space.SkewX * space.SkewY));
        var size = new SKSizeI((int)MathF.Ceiling(covered.Width * scale), (int)MathF.Ceiling(covered.Height * scale));
        if (size.IsEmpty) return;
        using var surface = SKSurface.Create(new SKImageInfo(size.Width, size.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        surface.Canvas.Scale(size.Width / covered.Width, size.Height / covered.Height);
        surface.Canvas.Translate(-covered.Left, -covered.Top);
        surface.Canvas.DrawPicture(shapes);
        using var image = surface.Snapshot();
        using var picture = Shader.Stretch(image, new(0, 0, size.Width, size.Height), covered);
        using var toned = Shader.With(Material, picture, null, covered);
        using var paint = new SKPaint { Shader = toned };
        canvas.DrawRect(covered, paint);
    }
}

public sealed partial class Painter
{
    /// <summary>Limbs are never aligned to whole pixels. This much more resolution than the screen's keeps them crisp.</summary>
    const float LimbSharpness = 1.35f;

    internal static SKMatrix ToSkia(in Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);

    /// <param name="place">Transforms from the figure's canvas to the current space, with y pointing down.</param>
    /// <param name="scale">The size at which the figure is drawn, without its bones' scale: breathing must not need new pixels.</param>
    internal void DrawSkeletonLayer(SkeletonLayer layer, in Matrix3x2 place, float scale, Color tint)
    {
        if (!EnterLayer(layer, place)) return;
        if (IsPhoto)
        {
            SetPaint(tint, SKBlendMode.SrcOver);
            if (tint != Color.White) target.SaveLayer(layer.Bounds, paint);
            layer.Draw(target);
            if (tint != Color.White) target.Restore();
            return;
        }
        var pixels = PixelsOf(layer, scale);
        var raster = layer.Rasters.Find(pixels.X, pixels.Y, mustFit: false, out _);
        if (CanWritePixels(raster, out var within))
        {
            var toCanvas = Matrix3x2.CreateScale(layer.Size / new Vector2(raster.Pixels.Width, raster.Pixels.Height))
                * Matrix3x2.CreateTranslation(layer.Bounds.Left, layer.Bounds.Top);
            SmoothRows.Draw(SurfacePixels!, within, raster.Map!, ToPixels(toCanvas * place), tint);
        }
        else target.DrawImage(Dip(raster, tint, SKBlendMode.SrcOver), layer.Bounds, linear, paint);
    }

    /// <summary>Whether the layer can be drawn without delay. If not, its pixels are started in the background.</summary>
    internal bool PrepareSkeletonLayer(SkeletonLayer layer, in Matrix3x2 place, float scale)
    {
        if (layer.Rasters.All.Count > 0) return true;
        // Layers beyond the edge are started too: a figure that walks in shows them a moment later.
        var pixels = PixelsOf(layer, scale);
        return layer.Rasters.Prepare(pixels.X, pixels.Y) || !EnterLayer(layer, place);
    }

    /// <summary>Switches to the space of the figure's canvas. False if no part of the layer is visible.</summary>
    bool EnterLayer(SkeletonLayer layer, in Matrix3x2 place)
    {
        FlushBatch();
        target.SetMatrix(space.PreConcat(ToSkia(place)));
        canvasSpace = CanvasSpace.Unknown;
        return !target.QuickReject(layer.Bounds);
    }

    Vector2 PixelsOf(SkeletonLayer layer, float scale) =>
        Vector2.Round(layer.Size * (PixelsPerUnit * scale * LimbSharpness), MidpointRounding.ToPositiveInfinity);
}
