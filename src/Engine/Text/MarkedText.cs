using System.Globalization;

namespace Engine;

/// <summary>
/// Text without its tags, and their formatting. Supports &lt;b&gt;, &lt;i&gt;, &lt;u&gt;, &lt;color=#RRGGBBAA&gt;, &lt;size=40&gt;,
/// &lt;size=120%&gt; and their closing tags, in lower or upper case. Anything else in angle brackets is plain text.
/// </summary>
sealed class MarkedText
{
    readonly List<TextMark> marks = [TextMark.None];
    readonly int[] markOf, sourceOf;

    public MarkedText(string source, bool hasTags, bool isUpperCase)
    {
        var letters = new char[source.Length];
        markOf = new int[source.Length];
        sourceOf = new int[source.Length];
        var open = new Stack<(string Name, TextMark Before)>();
        var mark = TextMark.None;
        int length = 0, markIndex = 0;
        for (int i = 0; i < source.Length; i++)
        {
            if (hasTags && source[i] == '<' && ReadTag(source, i, open, ref mark) is > 0 and var end)
            {
                i = end;
                markIndex = marks.IndexOf(mark);
                if (markIndex < 0) { markIndex = marks.Count; marks.Add(mark); }
                continue;
            }
            letters[length] = isUpperCase ? char.ToUpperInvariant(source[i]) : source[i];
            markOf[length] = markIndex;
            sourceOf[length++] = i;
        }
        Letters = new string(letters, 0, length);
    }

    public string Letters { get; }

    public int Length => Letters.Length;

    public TextMark MarkOf(int character) => marks[markOf[character]];

    public int MarkIndexOf(int character) => markOf[character];

    /// <summary>The character's index in the text with tags.</summary>
    public int SourceOf(int character) => sourceOf[character];

    /// <returns>Where the tag ends; 0 if there is none.</returns>
    static int ReadTag(string source, int start, Stack<(string Name, TextMark Before)> open, ref TextMark mark)
    {
        int end = source.IndexOf('>', start);
        if (end < 0) return 0;
        var tag = source.AsSpan(start + 1, end - start - 1);
        if (tag.StartsWith("/"))
        {
            string closed = tag[1..].ToString().ToLowerInvariant();
            if (closed is not ("b" or "i" or "u" or "color" or "size")) return 0;
            Close(closed, open, ref mark);
            return end;
        }
        int equals = tag.IndexOf('=');
        string name = (equals < 0 ? tag : tag[..equals]).ToString().ToLowerInvariant();
        string value = equals < 0 ? "" : tag[(equals + 1)..].Trim('"').ToString();
        var before = mark;
        switch (name)
        {
            case "b" when equals < 0: mark = mark with { IsBold = true }; break;
            case "i" when equals < 0: mark = mark with { IsItalic = true }; break;
            case "u" when equals < 0: mark = mark with { IsUnderlined = true }; break;
            case "color" when Color.TryParse(value, out var color): mark = mark with { Color = color }; break;
            case "size" when float.TryParse(value.TrimEnd('%'), NumberStyles.Float, CultureInfo.InvariantCulture, out float size)
                && size > 0:
                mark = value.EndsWith('%') ? mark with { Size = size / 100, IsFactor = true } : mark with { Size = size, IsFactor = false };
                break;
            default: return 0;
        }
        open.Push((name, before));
        return end;
    }

    /// <summary>Closes the latest open tag of a name. Overlapping tags that are still open stay in effect.</summary>
    static void Close(string name, Stack<(string Name, TextMark Before)> open, ref TextMark mark)
    {
        if (!open.Any(t => t.Name == name)) return;
        var crossed = new Stack<(string Name, TextMark During)>();
        while (open.TryPop(out var tag))
        {
            var during = mark;
            mark = tag.Before;
            if (tag.Name == name) break;
            crossed.Push((tag.Name, during));
        }
        foreach (var (crossing, during) in crossed)
        {
            open.Push((crossing, mark));
            mark = crossing switch
            {
                "b" => mark with { IsBold = true },
                "i" => mark with { IsItalic = true },
                "u" => mark with { IsUnderlined = true },
                "color" => mark with { Color = during.Color },
                _ => mark with { Size = during.Size, IsFactor = during.IsFactor },
            };
        }
    }
}

/// <summary>The formatting that tags give a stretch of text.</summary>
/// <param name="Size">In units, or a factor if <paramref name="IsFactor"/> is true.</param>
readonly record struct TextMark(bool IsBold, bool IsItalic, bool IsUnderlined, Color? Color, float Size = 1, bool IsFactor = true)
{
    public static readonly TextMark None = new(false, false, false, null);

    public float SizeFrom(float fontSize) => IsFactor ? fontSize * Size : Size;
}
