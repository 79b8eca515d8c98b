using Engine;
using Larkspur.LocalisationOverrides;

namespace Larkspur.Localisation;

/// <summary>Finds the rows of the built-in tables. It is made from them when it is first needed.</summary>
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
        string path = Configuration.LocStringsTablesFilePaths[0];
        var found = new SortedDictionary<int, int> { [0] = 0 };
        if (ContentCatalogue.Has<TextAsset>(path))
            foreach (var (hash, row) in LocTableText.IdsOf(ContentCatalogue.Load<TextAsset>(path).Text)) found[hash] = row;
        var map = new Dictionary<int, int>(found.Count);
        foreach (var (hash, row) in found) map.Add(hash, row);
        return map;
    }

    [ProgramLoad]
    static void Reset() => (master, references) = (null, null);
}
