using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// An SVG drawing. It is drawn into pixels at the size at which it is shown. Its shapes are made ready on another thread from
/// the moment it is loaded, and so are the pixels of those that fill the screen, which take longest.
/// </summary>
public sealed class VectorPicture : Picture
{
    /// <summary>From this size on, in its own pixels, a drawing without borders is taken for a background.</summary>
    const float BackgroundWidth = 900, BackgroundHeight = 600;

    readonly Lazy<SKPicture> shapes;
    Lazy<SKImage>? background;
    int backgroundWidth;

    /// <param name="ink">Takes the place of the one colour that the drawing leaves open ("currentColor").</param>
    /// <exception cref="ContentException">It is no SVG.</exception>
    public VectorPicture(Stream svg, string name, Color? ink = null) : this(VectorFile.Read(svg, name), ink) { }

    internal VectorPicture(VectorFile file, Color? ink = null)
    {
        File = file;
        Name = file.Path;
        Size = file.Size;
        shapes = Background.Prepare(() => file.ReadShapes(ink));
        if (Size.X < BackgroundWidth || Size.Y < BackgroundHeight || !file.Border.IsNone) return;
        // A canvas shows it in this size; if it turns out otherwise, it is simply drawn again.
        float scale = MathF.Sqrt(Screen.Width / 1920f * (Screen.Height / 1080f));
        backgroundWidth = (int)MathF.Round(Size.X * scale);
        int height = (int)MathF.Round(Size.Y * scale);
        background = Background.Prepare(() => Draw(backgroundWidth, height));
    }

    internal VectorFile File { get; }

    public override Vector2 Size { get; }

    public override bool IsVector => true;

    internal override SKImage Render(int width, int height)
    {
        if (Interlocked.Exchange(ref background, null) is { } begun && backgroundWidth == width) return begun.Value;
        return Draw(width, height);
    }

    /// <summary>Waits until the shapes are ready.</summary>
    /// <exception cref="ContentException">They can't be drawn.</exception>
    internal void Complete() => _ = shapes.Value;

    SKImage Draw(int width, int height)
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
