using System.Text.RegularExpressions;
using Engine;

namespace Larkspur.Localisation;

/// <summary>
/// Checks all tables with the label "Texts": unique ids, a text in every language, and the same placeholders and closed codes in
/// all of them. Then checks that every text that content refers to exists.
/// </summary>
sealed partial class LocTableCheck : IContentCheck
{
    static readonly string[] languages = Enum.GetNames<LocLanguages>();

    readonly List<ContentException> faults = [];
    readonly Dictionary<int, string> known = new() { [0] = "" };

    public IEnumerable<ContentException> Check()
    {
        foreach (var table in ContentCatalogue.FindLocationsAsync("Texts").GetAwaiter().GetResult())
            CheckTable(table.PrimaryKey + ".tsv", ContentCatalogue.Load<string>(table.PrimaryKey));
        return faults.Concat(ContentCheck.CheckTexts<LocID>((id, text) => known.ContainsKey(id.locId)
            ? null
            : $"No table has the text {text}.{NearestName.Suggest(text, known.Values)} Add a row for it to a table in content/texts."));
    }

    void CheckTable(string _file, string _text)
    {
        int[]? columns = null;
        foreach (var (number, line) in LocTableText.RowsOf(_text.Replace("\r\n", "\n")))
        {
            void Report(string fault) => faults.Add(new(fault, _file, number + 1));
            string[] cells = line.Split('\t');
            if (columns is null)
            {
                columns = [.. languages.Select(l => Array.FindIndex(cells, c => c.Equals(l, StringComparison.OrdinalIgnoreCase)))];
                if (columns.Contains(-1)) Report($"The first line must name {string.Join(", ", languages)}, with a tab before each.");
                continue;
            }
            if (!known.TryAdd(LocID.HashOf(cells[0]), cells[0]))
                Report($"{cells[0]} has a row "
                    + $"already{(known[LocID.HashOf(cells[0])] is var same && same != cells[0] ? $", called {same}" : "")}.");
            if (columns.Contains(-1)) continue;
            string[] texts = [.. columns.Select(c => cells.ElementAtOrDefault(c) ?? "")];
            string[] closed = [.. texts.SelectMany(TextCode.FindAll).Where(c => c.IsClosing).Select(c => c.Name)];
            for (int i = 0; i < texts.Length; i++)
            {
                if (string.IsNullOrWhiteSpace(texts[i])) Report($"{cells[0]} has no text in {languages[i]}.");
                else if (texts[i] != texts[i].Trim()) Report($"{cells[0]} begins or ends with a space in {languages[i]}.");
                else if (!PlaceholdersOf(texts[i]).SetEquals(PlaceholdersOf(texts[0])))
                    Report($"{cells[0]} has different placeholders in {languages[i]} than in {languages[0]}.");
                if (FindUnclosed(texts[i], closed) is { } code)
                    Report($"{cells[0]} has \"{code}\" without its other half in {languages[i]}.");
            }
        }
    }

    static HashSet<string> PlaceholdersOf(string _text) => [.. Placeholder().Matches(_text).Select(m => m.Value)];

    /// <summary>
    /// Finds a code that is never closed, or a closing one that was never opened. Codes that are replaced by computed text stand
    /// alone in all languages.
    /// </summary>
    static string? FindUnclosed(string _text, string[] _closedSomewhere)
    {
        var open = new Stack<TextCode>();
        foreach (var code in TextCode.FindAll(_text))
        {
            bool isAlone = _text[code.Start] == '{' && !char.IsAsciiDigit(_text[code.Start + 1]) && !_closedSomewhere.Contains(code.Name);
            if (!code.IsClosing) { if (!isAlone) open.Push(code); }
            else if (!open.TryPop(out var opening) || code.Name.Length > 0 && code.Name != opening.Name) return _text[code.Start..code.End];
        }
        return open.TryPop(out var left) ? _text[left.Start..left.End] : null;
    }

    /// <summary>[0] is replaced with other text, {0} begins a colour and {code} an effect.</summary>
    [GeneratedRegex(@"\[\d+\]|\{[^/}][^}]*\}")]
    private static partial Regex Placeholder();
}
