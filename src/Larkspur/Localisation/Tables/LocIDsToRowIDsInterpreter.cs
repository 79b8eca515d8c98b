using Engine;

namespace Larkspur.Localisation;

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
    public Dictionary<int, int> GetLocIDsToRowIDsForCSVFile(int _tableIndex) => hashValueToRowIdsPerLocStringsCSV.GetValueOrDefault(_tableIndex) ?? [];

    public bool TryGetRowID(int _tableIndex, int _locHashId, out int _row)
    {
        _row = 0;
        return hashValueToRowIdsPerLocStringsCSV.TryGetValue(_tableIndex, out var map) && map.TryGetValue(_locHashId, out _row);
    }

    /// <summary>Asks the tables in the order of their numbers.</summary>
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
