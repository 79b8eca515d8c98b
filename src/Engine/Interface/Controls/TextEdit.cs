using System.Globalization;

namespace Engine;

/// <summary>
/// Text being edited: the caret, the selection, and how keys change them. Positions count UTF-16 code units, and never fall inside
/// what the reader sees as one character.
/// </summary>
sealed class TextEdit
{
    public string Text { get; private set; } = "";

    public int Caret { get; private set; }

    /// <summary>Where the selection started; the same as the caret if nothing is selected.</summary>
    public int Anchor { get; private set; }

    /// <summary>The maximum number of characters, as the reader counts them; 0 for no limit.</summary>
    public int Limit { get; set; }

    public bool AllowsLines { get; set; }

    public int SelectionStart => Math.Min(Caret, Anchor);

    public int SelectionEnd => Math.Max(Caret, Anchor);

    public string Selected => Text[SelectionStart..SelectionEnd];

    public void Replace(string text)
    {
        Text = "";
        Caret = Anchor = 0;
        Insert(text);
    }

    /// <summary>Replaces the selection with text, as much of it as the limit allows.</summary>
    public void Insert(string text)
    {
        text = Clean(text);
        string before = Text[..SelectionStart], after = Text[SelectionEnd..];
        if (Limit > 0)
        {
            int room = Limit - new StringInfo(before + after).LengthInTextElements;
            var parts = new StringInfo(text);
            if (parts.LengthInTextElements > room) text = room > 0 ? parts.SubstringByTextElements(0, room) : "";
        }
        Text = before + text + after;
        Caret = Anchor = before.Length + text.Length;
    }

    string Clean(string text)
    {
        text = text.Replace("\r\n", "\n");
        // Pasted text may contain anything; a single line must stay one.
        return string.Concat(text.Where(letter => letter == '\n' ? AllowsLines : !char.IsControl(letter)));
    }

    /// <summary>Removes the selection, or else everything between the caret and where it would move.</summary>
    public void Delete(bool forwards, bool byWord)
    {
        if (Caret == Anchor) Anchor = Next(Caret, forwards, byWord);
        Insert("");
    }

    public void Move(bool forwards, bool byWord, bool selects)
    {
        if (!selects && Caret != Anchor && !byWord) MoveTo(forwards ? SelectionEnd : SelectionStart, false);
        else MoveTo(Next(Caret, forwards, byWord), selects);
    }

    public void MoveTo(int place, bool selects)
    {
        Caret = Math.Clamp(place, 0, Text.Length);
        if (Caret < Text.Length) Caret = NextCharacter(Caret + 1, forwards: false);
        if (!selects) Anchor = Caret;
    }

    public void SelectAll()
    {
        Anchor = 0;
        Caret = Text.Length;
    }

    public void SelectWord(int place)
    {
        place = Math.Clamp(place, 0, Text.Length);
        int start = place, end = place;
        while (start > 0 && IsOfWord(start - 1)) start--;
        while (end < Text.Length && IsOfWord(end)) end++;
        (Anchor, Caret) = (start, end);
    }

    int Next(int from, bool forwards, bool byWord)
    {
        if (!byWord) return NextCharacter(from, forwards);
        int at = from;
        if (forwards)
        {
            while (at < Text.Length && IsOfWord(at)) at++;
            while (at < Text.Length && !IsOfWord(at)) at++;
        }
        else
        {
            while (at > 0 && !IsOfWord(at - 1)) at--;
            while (at > 0 && IsOfWord(at - 1)) at--;
        }
        return at;
    }

    int NextCharacter(int from, bool forwards)
    {
        if (forwards) return from >= Text.Length ? Text.Length : from + StringInfo.GetNextTextElementLength(Text, from);
        int at = 0, before = 0;
        while (at < from)
        {
            before = at;
            at += StringInfo.GetNextTextElementLength(Text, at);
        }
        return before;
    }

    bool IsOfWord(int place) => char.IsLetterOrDigit(Text[place]) || char.IsSurrogate(Text[place]);
}

/// <summary>Shows the caret and the selection.</summary>
sealed class Caret : Visual
{
    const float Width = 4, BlinkTime = 0.53f;

    double restedAt;

    public InputField? Field;

    public Color SelectionColor = new(1, 0.79f, 0.24f, 0.45f);

    public Caret() => Color = Color.Parse("#D8174F");

    /// <summary>Shows the caret steadily for a moment after each change.</summary>
    public void Rest() => restedAt = Clock.UnscaledTime;

    protected internal override void Paint(Painter painter)
    {
        if (Field is null) return;
        int start = Field.SelectionStart, end = Field.SelectionEnd;
        for (int i = start; i < end; i++)
        {
            var left = Field.CaretAt(i);
            var right = Field.CaretAt(i + 1);
            if (right.Y == left.Y && right.X > left.X) painter.DrawRect(left with { Width = right.X - left.X }, SelectionColor);
        }
        if ((Clock.UnscaledTime - restedAt) % (2 * BlinkTime) >= BlinkTime) return;
        var at = Field.CaretAt(Field.CaretPlace);
        painter.DrawRect(at with { X = at.X - Width / 2, Width = Width }, Color);
    }
}
