using System.Collections.Concurrent;
using System.Text;

namespace Engine;

/// <summary>One file of the content, or one named part of it, as its loader sees it.</summary>
/// <param name="address">The address of what is loaded.</param>
/// <param name="path">The file's path below the content base, for messages: "screens/hub.xml".</param>
/// <param name="part">The part that is asked for; empty for the whole file.</param>
public sealed class ContentFile(string address, string path, string part, Func<byte[]> read)
{
    /// <summary>What was parsed from files with several parts, by path; it lasts as long as memory allows.</summary>
    internal ConcurrentDictionary<string, WeakReference<object>> Parsed { private get; init; } = [];

    public string Address { get; } = address;

    public string Path { get; } = path;

    public string Part { get; } = part;

    /// <summary>The last word of the address, which names what is loaded.</summary>
    public string Name => Address[(Address.LastIndexOf('/') + 1)..];

    public byte[] ReadBytes() => read();

    public Stream OpenRead() => new MemoryStream(read(), writable: false);

    public string ReadText()
    {
        using var reader = new StreamReader(OpenRead(), Encoding.UTF8);
        string text = reader.ReadToEnd();
        // Players rather see a text with a wrong letter than none.
        if (ContentPlaces.IsNoting && text.IndexOf('\uFFFD') is >= 0 and var wrong)
            throw new ContentException("A character can't be read: save the file as UTF-8.", Path, text.AsSpan(0, wrong).Count('\n') + 1);
        return text;
    }

    /// <summary>Parses the file, or gives what was parsed from it for another of its parts.</summary>
    public T Parse<T>(Func<T> parse) where T : class
    {
        if (Parsed.TryGetValue(Path, out var known) && known.TryGetTarget(out var kept) && kept is T earlier) return earlier;
        var made = parse();
        Parsed[Path] = new(made);
        return made;
    }

    /// <summary>
    /// Makes the object known under its address before it is filled, so that content may refer to itself in a circle.
    /// </summary>
    public void Announce(object content) => Announced?.Invoke(content);

    internal Action<object>? Announced;
}
