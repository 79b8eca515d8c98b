using System.Text;

namespace Engine;

/// <summary>One file of the content, as its loader sees it.</summary>
/// <param name="address">The address by which it was asked for.</param>
/// <param name="path">Its path below the content base, for messages; "screens/hub.xml".</param>
public sealed class ContentFile(string address, string path, Func<byte[]> read)
{
    public string Address { get; } = address;

    public string Path { get; } = path;

    /// <summary>The file's name without folder and ending.</summary>
    public string Name => System.IO.Path.GetFileNameWithoutExtension(Path);

    public byte[] ReadBytes() => read();

    public Stream OpenRead() => new MemoryStream(read(), writable: false);

    public string ReadText()
    {
        using var reader = new StreamReader(OpenRead(), Encoding.UTF8);
        return reader.ReadToEnd();
    }

    /// <summary>
    /// Makes the object known under its address before it is filled, so that content may refer to itself in a circle.
    /// </summary>
    public void Announce(object content) => Announced?.Invoke(content);

    internal Action<object>? Announced;
}
