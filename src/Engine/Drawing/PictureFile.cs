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
        var file = VectorFile.Read(content, path);
        return new(new VectorPicture(file), null, file.Pivot, file.PixelsPerUnit, file.Border) { Name = name, OwnsPicture = true };
    }
}
