using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;
using System.Xml;
using SkiaSharp;
using Svg.Skia;
using Svg.Skia.TypefaceProviders;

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

/// <summary>The text of an SVG file, and what its root element says.</summary>
sealed class VectorFile
{
    static readonly XmlReaderSettings settings = new() { DtdProcessing = DtdProcessing.Ignore, XmlResolver = null };

    readonly byte[] content;

    VectorFile(byte[] content, string path)
    {
        this.content = content;
        Path = path;
        using var xml = XmlReader.Create(new MemoryStream(content), settings);
        try
        {
            xml.MoveToContent();
            ReadRoot(xml);
            while (xml.Read()) { }      // finds what is not well formed now, and not when it is drawn
        }
        catch (XmlException error) { throw new ContentException($"The drawing is no valid XML: {error.Message}", path, error.LineNumber, error); }
    }

    public string Path { get; }

    public Vector2 Size { get; private set; }

    public Vector2? Pivot { get; private set; }

    public float PixelsPerUnit { get; private set; } = Sprite.UsualPixelsPerUnit;

    public Borders Border { get; private set; }

    /// <exception cref="ContentException">The file is no SVG, or its root says something impossible.</exception>
    public static VectorFile Read(Stream svg, string path)
    {
        var copy = new MemoryStream();
        svg.CopyTo(copy);
        return new(copy.ToArray(), path);
    }

    public static VectorFile Read(byte[] svg, string path) => new(svg, path);

    /// <param name="ink">The colour that shapes with "currentColor" take; null keeps the file's own.</param>
    /// <exception cref="ContentException">The drawing holds something that can't be drawn.</exception>
    public SKPicture ReadShapes(Color? ink)
    {
        // Pictures may still be drawn on another thread when nobody needs them any more, so the document is left to the collector.
        var document = new SKSvg();
        document.Settings.TypefaceProviders!.Insert(0, new PackagedTypefaces());
        try { return document.Load(new MemoryStream(ink is { } color ? WithInk(color) : content)) ?? throw new ContentException("The file is no SVG drawing.", Path); }
        catch (Exception error) when (error is not ContentException) { throw new ContentException($"The drawing can't be read: {error.Message}", Path, cause: error); }
    }

    byte[] WithInk(Color ink)
    {
        var document = new XmlDocument { XmlResolver = null };
        using (var xml = XmlReader.Create(new MemoryStream(content), settings)) document.Load(xml);
        document.DocumentElement!.SetAttribute("color", ink.WithAlpha(1).ToString());
        var changed = new MemoryStream();
        document.Save(changed);
        return changed.ToArray();
    }

    void ReadRoot(XmlReader xml)
    {
        int line = ((IXmlLineInfo)xml).LineNumber;
        if (xml.LocalName != "svg") throw new ContentException($"A drawing begins with an svg element, not with {xml.LocalName}.", Path, line);
        float[]? Numbers(string attribute, int count, string form)
        {
            if (xml.GetAttribute(attribute) is not { } text) return null;
            var numbers = ReadNumbers(text);
            return numbers?.Length == count ? numbers : throw new ContentException($"{attribute}=\"{text}\" doesn't fit: write {form}.", Path, line);
        }
        var view = Numbers("viewBox", 4, "left top width height");
        var width = Length(xml.GetAttribute("width")) ?? view?[2];
        var height = Length(xml.GetAttribute("height")) ?? view?[3];
        if (!(width > 0 && height > 0)) throw new ContentException("The drawing has no size: give its svg element a viewBox=\"0 0 WIDTH HEIGHT\".", Path, line);
        Size = new(width.Value, height.Value);
        if (Numbers("data-border", 4, "left top right bottom") is { } border) Border = new(border[0], border[1], border[2], border[3]);
        if (Numbers("data-pivot", 2, "x y") is { } pivot) Pivot = new(pivot[0], pivot[1]);
        if (Numbers("data-pixels-per-unit", 1, "one number") is { } pixels)
            PixelsPerUnit = pixels[0] > 0 ? pixels[0] : throw new ContentException("data-pixels-per-unit must be more than 0.", Path, line);
    }

    static float[]? ReadNumbers(string text)
    {
        var parts = text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);
        var numbers = new float[parts.Length];
        for (int i = 0; i < parts.Length; i++)
            if (!float.TryParse(parts[i], NumberStyles.Float, CultureInfo.InvariantCulture, out numbers[i])) return null;
        return numbers;
    }

    /// <summary>A length in pixels; null for those that depend on something else, such as "100%".</summary>
    static float? Length(string? text) =>
        text != null && float.TryParse(text.EndsWith("px", StringComparison.Ordinal) ? text[..^2] : text, NumberStyles.Float, CultureInfo.InvariantCulture, out float length) ? length : null;
}

/// <summary>Gives drawings the typeface that comes with the program, in the weight that they ask for.</summary>
sealed class PackagedTypefaces : ITypefaceProvider
{
    static readonly ConcurrentDictionary<string, SKTypeface> loaded = new();

    public SKTypeface? FromFamilyName(string family, SKFontStyleWeight weight, SKFontStyleWidth width, SKFontStyleSlant slant)
    {
        string name = weight switch
        {
            <= SKFontStyleWeight.Light => "Light",
            <= SKFontStyleWeight.Normal => "Regular",
            <= SKFontStyleWeight.Medium => "Medium",
            <= SKFontStyleWeight.SemiBold => "SemiBold",
            <= SKFontStyleWeight.Bold => "Bold",
            _ => "ExtraBold",
        };
        if (slant != SKFontStyleSlant.Upright) name = name == "Regular" ? "Italic" : name + "Italic";
        return loaded.GetOrAdd(name, static n => SKTypeface.FromFile(Path.Combine(AppContext.BaseDirectory, "fonts", $"OpenSans-{n}.ttf")));
    }
}
