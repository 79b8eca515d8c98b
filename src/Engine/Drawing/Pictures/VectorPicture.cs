using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// An SVG drawing, rendered at the size at which it is shown. Its shapes are prepared on another thread as soon as it is loaded.
/// </summary>
public sealed class VectorPicture : Picture
{
    readonly Lazy<SKPicture> shapes;

    /// <param name="ink">Replaces the one colour that the drawing leaves open ("currentColor").</param>
    /// <exception cref="ContentException">The file isn't an SVG.</exception>
    public VectorPicture(Stream svg, string name, Color? ink = null) : this(VectorFile.Read(svg, name), ink) { }

    internal VectorPicture(VectorFile file, Color? ink = null)
    {
        File = file;
        Name = file.Path;
        Size = file.Size;
        shapes = Background.Prepare(() => file.ReadShapes(ink));
    }

    internal VectorFile File { get; }

    public override Vector2 Size { get; }

    public override bool IsVector => true;

    /// <summary>Waits until the shapes are ready.</summary>
    /// <exception cref="ContentException">They can't be drawn.</exception>
    internal void Complete() => _ = shapes.Value;

    internal override SKImage Render(int width, int height)
    {
        var drawing = shapes.Value;
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul))
            ?? throw new InvalidOperationException($"There is no memory for {Name} at {width}x{height}.");
        surface.Canvas.Clear(SKColors.Transparent);
        surface.Canvas.Scale(width / drawing.CullRect.Width, height / drawing.CullRect.Height);
        surface.Canvas.Translate(-drawing.CullRect.Left, -drawing.CullRect.Top);
        surface.Canvas.DrawPicture(drawing);
        return surface.Snapshot();
    }
}
