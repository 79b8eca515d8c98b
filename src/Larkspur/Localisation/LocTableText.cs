using Engine;
using Larkspur.LocalisationOverrides;

namespace Larkspur.Localisation;

/// <summary>
/// The format of tables: one row per line, cells separated by tabs, the row's id first. The first line names the columns. Empty
/// lines are ignored, but a line with a single space is a row.
/// </summary>
static class LocTableText
{
    /// <summary>The lines that are rows, each with its line number in the file, counted from 0. Rows are numbered in this order.</summary>
    public static IEnumerable<(int LineNumber, string Line)> RowsOf(string _text)
    {
        int number = 0;
        foreach (string line in _text.Split('\n'))
        {
            if (line == " " || !string.IsNullOrWhiteSpace(line)) yield return (number, line);
            number++;
        }
    }

    /// <summary>Row numbers by the hash of their ids. If two rows have the same id, the later one counts.</summary>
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

/// <summary>The text of a table, and the table's name in messages.</summary>
public sealed record TextAsset(string Name, string Text)
{
    public static TextAsset Load(string _address) => new(NameOf(_address), ContentCatalogue.Load<string>(_address));

    public static async Task<TextAsset> LoadAsync(string _address) =>
        new(NameOf(_address), await ContentCatalogue.LoadAsync<string>(_address));

    static string NameOf(string _address) => _address[(_address.LastIndexOf('/') + 1)..];
}

/// <summary>Finds the rows of tables that are loaded while the game runs.</summary>
public sealed class LocIDsToRowIDsInterpreter
{
    readonly SortedDictionary<int, Dictionary<int, int>> hashValueToRowIdsPerLocStringsCSV = [];

    public void ParseLocStringsFile(int _tableIndex, TextAsset _table)
    {
        if (hashValueToRowIdsPerLocStringsCSV.TryGetValue(_tableIndex, out var map)) map.Clear();
        else hashValueToRowIdsPerLocStringsCSV[_tableIndex] = map = [];
        foreach (var (hash, row) in LocTableText.IdsOf(_table.Text)) map[hash] = row;
    }

    /// <summary>Rows by id hash; empty for a table that was never parsed.</summary>
    public Dictionary<int, int> GetLocIDsToRowIDsForCSVFile(int _tableIndex) =>
        hashValueToRowIdsPerLocStringsCSV.GetValueOrDefault(_tableIndex) ?? [];

    public bool TryGetRowID(int _tableIndex, int _locHashId, out int _row)
    {
        _row = 0;
        return hashValueToRowIdsPerLocStringsCSV.TryGetValue(_tableIndex, out var map) && map.TryGetValue(_locHashId, out _row);
    }

    /// <summary>Searches the tables in the order of their numbers.</summary>
    public bool TryGetRowID(int _locHashId, out int _tableIndex, out int _row)
    {
        foreach (var (table, map) in hashValueToRowIdsPerLocStringsCSV)
        {
            if (!map.TryGetValue(_locHashId, out _row)) continue;
            _tableIndex = table;
            return true;
        }
        _tableIndex = _row = 0;
        return false;
    }
}

/// <summary>Finds the rows of the built-in tables. Built from them on first use.</summary>
public static class LocIdsHelper
{
    static Dictionary<int, int>? master;
    static Dictionary<int, int>[]? references;

    /// <summary>Row numbers of the master table, by id hash.</summary>
    public static Dictionary<int, int> MasterLocStrings_HashValueToRowId => master ??= MasterLocStrings_Get();

    /// <summary>The same for each built-in table, by its number.</summary>
    public static Dictionary<int, int>[] HashToRowsDictionaryReferences => references ??= [MasterLocStrings_HashValueToRowId];

    static Dictionary<int, int> MasterLocStrings_Get()
    {
        var found = new SortedDictionary<int, int> { [0] = 0 };
        try
        {
            string text = TextAsset.Load(Configuration.LocStringsTablesFilePaths[0]).Text;
            foreach (var (hash, row) in LocTableText.IdsOf(text)) found[hash] = row;
        }
        catch (ContentException) { }        // lookups don't throw; loading the table itself reports the error
        var map = new Dictionary<int, int>(found.Count);
        foreach (var (hash, row) in found) map.Add(hash, row);
        return map;
    }

    [ProgramLoad]
    static void Reset() => (master, references) = (null, null);
}
