namespace Larkspur.Localisation;

/// <summary>
/// How a table is written: one row a line, cells between tabs, the row's id first. The first line names the columns. Empty
/// lines count for nothing, but a line of one blank is a row.
/// </summary>
static class LocTableText
{
    /// <summary>The lines that are rows, each with its number in the file, counted from 0. Their order gives the row numbers.</summary>
    public static IEnumerable<(int LineNumber, string Line)> RowsOf(string _text)
    {
        int number = 0;
        foreach (string line in _text.Split('\n'))
        {
            if (line == " " || !string.IsNullOrWhiteSpace(line)) yield return (number, line);
            number++;
        }
    }

    /// <summary>Row numbers by the hash of their ids. The later of two rows with one id counts.</summary>
    public static IEnumerable<(int Hash, int Row)> IdsOf(string _text)
    {
        int row = -1;
        foreach (var (_, line) in RowsOf(_text))
        {
            if (++row == 0) continue;
            int tab = line.IndexOf('\t');
            var id = tab < 0 ? line.AsSpan() : line.AsSpan(0, tab);
            if (id.Length > 0) yield return (LocID.HashOf(id), row);
        }
    }
}
