namespace Larkspur.Localisation;

/// <summary>A text whose codes are being resolved. It knows where each character stood in the text that was given.</summary>
sealed class EffectText
{
    readonly List<int> origins;

    public EffectText(string _text)
    {
        Text = _text;
        origins = [.. Enumerable.Range(0, _text.Length)];
    }

    public string Text { get; private set; }

    /// <summary>By position in <see cref="Text"/>. Put-in characters have the place of what they replaced.</summary>
    public IReadOnlyList<int> Origins => origins;

    public void Replace(int _at, int _length, string _text)
    {
        int origin = _at < origins.Count ? origins[_at] : origins.Count > 0 ? origins[^1] + 1 : 0;
        Text = string.Concat(Text.AsSpan(0, _at), _text, Text.AsSpan(_at + _length));
        origins.RemoveRange(_at, _length);
        origins.InsertRange(_at, Enumerable.Repeat(origin, _text.Length));
    }
}
