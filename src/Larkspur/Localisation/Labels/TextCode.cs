namespace Larkspur.Localisation;

/// <summary>A tag or code as it stands in a text: <c>&lt;b&gt;</c>, <c>{shake}</c>, <c>{/shake}</c>.</summary>
/// <param name="End">The position after it.</param>
/// <param name="Name">In lower case, without slash and parameter.</param>
readonly record struct TextCode(int Start, int End, string Name, bool IsClosing)
{
    static readonly string[] tags = ["b", "i", "u", "color", "size"];

    public static List<TextCode> FindAll(string _text)
    {
        var found = new List<TextCode>();
        for (int i = 0; i < _text.Length; i++)
        {
            if (_text[i] is not ('{' or '<')) continue;
            int end = _text.IndexOf(_text[i] == '{' ? '}' : '>', i);
            if (end < 0) continue;
            var inner = _text.AsSpan(i + 1, end - i - 1);
            bool isClosing = inner.StartsWith("/");
            if (isClosing) inner = inner[1..];
            int parameter = inner.IndexOfAny(':', '=');
            string name = (parameter < 0 ? inner : inner[..parameter]).ToString().ToLowerInvariant();
            if (_text[i] == '<' && !tags.Contains(name)) continue;
            found.Add(new(i, end + 1, name, isClosing));
            i = end;
        }
        return found;
    }

    /// <summary>The codes that are open at a position, outermost first.</summary>
    public static List<TextCode> FindOpenAt(List<TextCode> _codes, int _position)
    {
        var open = new List<TextCode>();
        foreach (var code in _codes.Where(c => c.Start < _position))
        {
            if (!code.IsClosing) open.Add(code);
            else if (open.FindLastIndex(c => c.Name == code.Name) is >= 0 and var opening) open.RemoveAt(opening);
        }
        // A standalone code is never closed.
        return open.FindAll(o => _codes.Exists(c => c.Start >= _position && c.IsClosing && c.Name == o.Name));
    }
}

/// <summary>A text whose codes are being resolved. Remembers each character's position in the original text.</summary>
sealed class EffectText
{
    readonly List<int> origins;

    public EffectText(string _text)
    {
        Text = _text;
        origins = [.. Enumerable.Range(0, _text.Length)];
    }

    public string Text { get; private set; }

    /// <summary>By position in <see cref="Text"/>. Inserted characters have the position of what they replaced.</summary>
    public IReadOnlyList<int> Origins => origins;

    public void Replace(int _at, int _length, string _text)
    {
        int origin = _at < origins.Count ? origins[_at] : origins.Count > 0 ? origins[^1] + 1 : 0;
        Text = string.Concat(Text.AsSpan(0, _at), _text, Text.AsSpan(_at + _length));
        origins.RemoveRange(_at, _length);
        origins.InsertRange(_at, Enumerable.Repeat(origin, _text.Length));
    }
}
