using System.Globalization;
using System.Numerics;
using System.Xml;

namespace Engine;

/// <summary>
/// Makes sprites from picture files. A drawing says on its root element how it is used:
/// <c>data-pixels-per-unit="128"</c>, <c>data-pivot="0.5 0"</c>, <c>data-border="left top right bottom"</c> (what keeps its
/// size when the picture is stretched). Other pictures are as the defaults of <see cref="Sprite"/>.
/// </summary>
static class PictureFile
{
    public static readonly string[] Endings = [".svg", ".png", ".jpg", ".jpeg"];

    /// <exception cref="ContentException">The file is no picture, or its root says something impossible.</exception>
    public static Sprite Read(byte[] content, string path)
    {
        string name = Path.GetFileNameWithoutExtension(path);
        if (!path.EndsWith(".svg", StringComparison.OrdinalIgnoreCase))
            return new(BitmapPicture.FromFile(new MemoryStream(content), path)) { Name = name, OwnsPicture = true };
        var uses = ReadUses(content, path);
        return new(new VectorPicture(new MemoryStream(content), path), null, uses.Pivot, uses.PixelsPerUnit, uses.Border) { Name = name, OwnsPicture = true };
    }

    static (Vector2? Pivot, float PixelsPerUnit, Borders Border) ReadUses(byte[] content, string path)
    {
        using var xml = XmlReader.Create(new MemoryStream(content), new XmlReaderSettings { DtdProcessing = DtdProcessing.Ignore, XmlResolver = null });
        try { xml.MoveToContent(); }
        catch (XmlException error) { throw new ContentException($"The drawing is no valid XML: {error.Message}", path, error.LineNumber, error); }
        int line = ((IXmlLineInfo)xml).LineNumber;
        float[]? Numbers(string attribute, int count)
        {
            if (xml.GetAttribute(attribute) is not { } text) return null;
            var parts = text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);
            var numbers = new float[parts.Length];
            for (int i = 0; i < parts.Length; i++)
                if (!float.TryParse(parts[i], NumberStyles.Float, CultureInfo.InvariantCulture, out numbers[i]) || numbers[i] < 0) count = -1;
            return parts.Length == count ? numbers : throw new ContentException($"{attribute}=\"{text}\" doesn't fit: write {(attribute == "data-border" ? "left top right bottom" : attribute == "data-pivot" ? "x y" : "one number")}.", path, line);
        }
        var border = Numbers("data-border", 4);
        var pivot = Numbers("data-pivot", 2);
        float pixels = Numbers("data-pixels-per-unit", 1)?[0] ?? Sprite.UsualPixelsPerUnit;
        if (pixels <= 0) throw new ContentException("data-pixels-per-unit must be more than 0.", path, line);
        return (pivot is null ? null : new(pivot[0], pivot[1]), pixels, border is null ? default : new(border[0], border[1], border[2], border[3]));
    }
}
