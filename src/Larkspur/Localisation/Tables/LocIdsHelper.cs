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
        var found = new SortedDictionary<int, int> { [0] = 0 };
        try
        {
            string text = TextAsset.Load(Configuration.LocStringsTablesFilePaths[0]).Text;
            foreach (var (hash, row) in LocTableText.IdsOf(text)) found[hash] = row;
        }
        catch (ContentException) { }        // lookups don't raise; loading the table itself tells of it
        var map = new Dictionary<int, int>(found.Count);
        foreach (var (hash, row) in found) map.Add(hash, row);
        return map;
    }

    [ProgramLoad]
    static void Reset() => (master, references) = (null, null);
}
