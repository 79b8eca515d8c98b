using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;
using System.Xml;
using SkiaSharp;
using Svg.Skia;
using Svg.Skia.TypefaceProviders;

namespace Engine;

/// <summary>The text of an SVG file, and what its root element says.</summary>
sealed partial class VectorFile
{
    const string Namespace = "http://www.w3.org/2000/svg";

    static readonly XmlReaderSettings settings = new() { DtdProcessing = DtdProcessing.Ignore, XmlResolver = null };

    readonly byte[] content;
    Color ownInk = Color.Black;

    VectorFile(byte[] content, string path)
    {
        this.content = content;
        Path = path;
        using var xml = XmlReader.Create(new MemoryStream(content), settings);
        try
        {
            xml.MoveToContent();
            ReadRoot(xml);
            // Finds errors now, rather than when it is drawn.
            var parts = new VectorParts(path);
            do
            {
                parts.Add(xml);
                CheckNode(xml);
            }
            while (xml.Read());
            parts.CheckUses();
        }
        catch (XmlException error)
        {
            throw new ContentException($"The drawing isn't valid XML: {error.Message}", path, error.LineNumber, error);
        }
    }

    public string Path { get; }

    public Vector2 Size { get; private set; }

    public Vector2? Pivot { get; private set; }

    public float PixelsPerUnit { get; private set; } = Sprite.UsualPixelsPerUnit;

    public Borders Border { get; private set; }

    /// <exception cref="ContentException">The file isn't an SVG, or its root element has an invalid value.</exception>
    public static VectorFile Read(Stream svg, string path)
    {
        var copy = new MemoryStream();
        svg.CopyTo(copy);
        return new(copy.ToArray(), path);
    }

    public static VectorFile Read(byte[] svg, string path) => new(svg, path);

    /// <param name="ink">The colour of shapes with "currentColor"; null keeps the file's own.</param>
    /// <exception cref="ContentException">The drawing contains something that can't be drawn.</exception>
    public SKPicture ReadShapes(Color? ink) => ReadDocument(ink).Picture!;

    /// <summary>For a drawing needed in many colours.</summary>
    /// <exception cref="ContentException">The drawing contains something that can't be drawn.</exception>
    public InkedShapes ReadInkedShapes()
    {
        using var document = ReadDocument(InkedShapes.Marker);
        return new(document, Size, ownInk);
    }

    SKSvg ReadDocument(Color? ink)
    {
        // Another thread may still be drawing the picture when nobody needs it any more, so the document is left to the GC.
        var document = new SKSvg();
        document.Settings.TypefaceProviders!.Insert(0, new PackagedTypefaces());
        var text = new MemoryStream(ink is { } color ? WithInk(color) : content);
        try { return document.Load(text) is null ? throw new ContentException("The file isn't an SVG drawing.", Path) : document; }
        catch (Exception error) when (error is not ContentException)
        {
            throw new ContentException($"The drawing can't be read: {error.Message}", Path, cause: error);
        }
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

    /// <summary>A drawing must not refer to anything outside itself: the library would fetch any address, and open any file.</summary>
    void CheckNode(XmlReader xml)
    {
        ContentXml.CheckNesting(xml, Path);
        if (xml.NodeType == XmlNodeType.Element && xml.LocalName is "image" or "feImage")
            throw ContentXml.Fault(xml, Path, "A drawing can't contain another picture: draw its shapes here.");
        do
        {
            bool leaves = xml.LocalName == "href" ? !xml.Value.StartsWith('#') : OutsideAddress().IsMatch(xml.Value);
            if (leaves && xml.NodeType != XmlNodeType.Comment)
                throw ContentXml.Fault(xml, Path, "A drawing can't refer to anything outside itself: write \"#\" and the id of a part.");
        }
        while (xml.MoveToNextAttribute());
    }

    [GeneratedRegex("""url\((?!\s*["']?#)|@import""", RegexOptions.IgnoreCase)]
    private static partial Regex OutsideAddress();

    void ReadRoot(XmlReader xml)
    {
        int line = ((IXmlLineInfo)xml).LineNumber;
        if (xml.LocalName != "svg")
            throw new ContentException($"A drawing must begin with an svg element, not with {xml.LocalName}.", Path, line);
        if (xml.NamespaceURI != Namespace) throw new ContentException($"The svg element needs xmlns=\"{Namespace}\".", Path, line);
        float[]? Numbers(string attribute, int count, string form)
        {
            if (xml.GetAttribute(attribute) is not { } text) return null;
            var numbers = ReadNumbers(text);
            return numbers?.Length == count
                ? numbers
                : throw new ContentException($"{attribute}=\"{text}\" doesn't fit: write {form}.", Path, line);
        }
        var view = Numbers("viewBox", 4, "left top width height");
        var width = Length(xml.GetAttribute("width")) ?? view?[2];
        var height = Length(xml.GetAttribute("height")) ?? view?[3];
        if (!(width > 0 && height > 0))
            throw new ContentException("The drawing has no size: give its svg element a viewBox=\"0 0 WIDTH HEIGHT\".", Path, line);
        Size = new(width.Value, height.Value);
        if (SKColor.TryParse(xml.GetAttribute("color") ?? "", out var own)) ownInk = Color.FromSkia(own);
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
        text != null
            && float.TryParse(text.EndsWith("px", StringComparison.Ordinal) ? text[..^2] : text, NumberStyles.Float,
                CultureInfo.InvariantCulture, out float length)
            ? length
            : null;
}

/// <summary>Gives drawings the typeface that comes with the program, in the weight they ask for.</summary>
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
