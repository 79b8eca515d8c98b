using System.Collections.Concurrent;
using System.Text;

namespace Engine;

/// <summary>A content file, or a named part of one, as its loader sees it.</summary>
/// <param name="address">The address of what is loaded.</param>
/// <param name="path">The file's path relative to the content base, for messages: "screens/hub.xml".</param>
/// <param name="part">The requested part; empty for the whole file.</param>
public sealed class ContentFile(string address, string path, string part, Func<byte[]> read)
{
    /// <summary>A cache of parsed files that have several parts, by path. The garbage collector may empty it.</summary>
    internal ConcurrentDictionary<string, WeakReference<object>> Parsed { private get; init; } = [];

    public string Address { get; } = address;

    public string Path { get; } = path;

    public string Part { get; } = part;

    /// <summary>The last segment of the address, which names the content.</summary>
    public string Name => Address[(Address.LastIndexOf('/') + 1)..];

    public byte[] ReadBytes() => read();

    public Stream OpenRead() => new MemoryStream(read(), writable: false);

    public string ReadText()
    {
        using var reader = new StreamReader(OpenRead(), Encoding.UTF8);
        string text = reader.ReadToEnd();
        // Players would rather see text with a wrong character than none.
        if (ContentPlaces.IsNoting && text.IndexOf('\uFFFD') is >= 0 and var wrong)
            throw new ContentException("A character can't be read: save the file as UTF-8.", Path, text.AsSpan(0, wrong).Count('\n') + 1);
        return text;
    }

    /// <summary>Parses the file, or returns the cached result if another of its parts was loaded before.</summary>
    public T Parse<T>(Func<T> parse) where T : class
    {
        if (Parsed.TryGetValue(Path, out var known) && known.TryGetTarget(out var kept) && kept is T earlier) return earlier;
        var made = parse();
        Parsed[Path] = new(made);
        return made;
    }

    /// <summary>Registers the object under its address before it is filled in, so that content may contain circular references.</summary>
    public void Announce(object content) => Announced?.Invoke(content);

    internal Action<object>? Announced;
}
