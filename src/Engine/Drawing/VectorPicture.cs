using System.Numerics;
using SkiaSharp;
using Svg.Skia;

namespace Engine;

/// <summary>An SVG drawing. It is drawn into pixels at the size at which it is shown.</summary>
public sealed class VectorPicture : Picture
{
    readonly SKPicture drawing;

    /// <exception cref="ContentException">It is no SVG that can be drawn.</exception>
    public VectorPicture(Stream svg, string name)
    {
        Name = name;
        // The drawing may still be in use on another thread when the picture is destroyed, so both are left to the collector.
        var document = new SKSvg();
        document.Settings.TypefaceProviders!.Insert(0, new PackagedTypefaces());
        try { drawing = document.Load(svg) ?? throw new ContentException("The file is no SVG drawing.", name); }
        catch (Exception error) when (error is not ContentException)
        {
            throw new ContentException($"The drawing can't be read: {error.Message}", name, (error as System.Xml.XmlException)?.LineNumber ?? 0, error);
        }
        Size = new(drawing.CullRect.Width, drawing.CullRect.Height);
    }

    public override Vector2 Size { get; }

    public override bool IsVector => true;

    internal override SKImage Render(int width, int height)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul))
            ?? throw new InvalidOperationException($"There is no memory for {Name} at {width}x{height}.");
        surface.Canvas.Clear(SKColors.Transparent);
        surface.Canvas.Scale(width / Size.X, height / Size.Y);
        surface.Canvas.Translate(-drawing.CullRect.Left, -drawing.CullRect.Top);
        surface.Canvas.DrawPicture(drawing);
        return surface.Snapshot();
    }
}
