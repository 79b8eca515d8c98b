using Engine;
using Larkspur.LocalisationOverrides;

namespace Larkspur.Localisation;

// Reading the tables.
public sealed partial class LocManager
{
    static readonly LocLanguages[] languages = Enum.GetValues<LocLanguages>();

    static LanguageStrings[][]? allLanguageStrings;
    static Dictionary<LocLanguages, int> locLanguageCellIndexIds = [];
    static LocIDsToRowIDsInterpreter rowIds = new();

    /// <summary>How many tables are built in.</summary>
    public static int LocTablesCount => Configuration.LocStringsTablesFilePaths.Length;

    /// <summary>All rows, by table and row number. The built-in tables are loaded when there are none yet.</summary>
    public static LanguageStrings[][] AllLanguageStrings
    {
        get
        {
            if (allLanguageStrings is null) StaticInitialise();
            return allLanguageStrings!;
        }
    }

    /// <summary>Loads the built-in tables, for texts that are needed before start-up has loaded the game's.</summary>
    public static void StaticInitialise()
    {
        var loaded = new LanguageStrings[LocTablesCount][];
        for (int i = 0; i < loaded.Length; i++)
        {
            string path = Configuration.LocStringsTablesFilePaths[i];
            try { loaded[i] = LoadLanguageStringsFromLocTable(TextAsset.Load(path)); }
            catch (ContentException error)
            {
                throw new InvalidOperationException($"Could not open Loc Table file Resources/{path}. Try to re-import the file in the editor. {error.Message}", error);
            }
        }
        allLanguageStrings = loaded;
        ChooseLanguage().Forget();
    }

    /// <summary>Takes these tables in place of all earlier ones, then chooses the language.</summary>
    public static async Task RuntimeInitialise(IReadOnlyList<TextAsset> _tables)
    {
        allLanguageStrings = new LanguageStrings[_tables.Count][];
        for (int i = 0; i < _tables.Count; i++)
        {
            rowIds.ParseLocStringsFile(i, _tables[i]);
            allLanguageStrings[i] = LoadLanguageStringsFromLocTable(_tables[i]);
        }
        await ChooseLanguage();
    }

    /// <summary>Reads a table's rows. All tables share the columns of the one that was read last.</summary>
    public static LanguageStrings[] LoadLanguageStringsFromLocTable(TextAsset _table)
    {
        var rows = new List<LanguageStrings>();
        bool checksColumns = true;
        foreach (var (number, line) in LocTableText.RowsOf(_table.Text.Replace("\r\n", "\n")))
        {
            string[] cells = line[(line.IndexOf('\t') + 1)..].Split('\t');
            if (checksColumns && cells.Length < languages.Length)
            {
                // A first line without all languages belongs to a table that isn't meant to have them.
                if (number == 0) checksColumns = false;
                else Debug.LogError($"Error parsing '{_table.Name}.csv' line {number}: Incorrect number of columns (has {cells.Length}, expected {languages.Length})\n{line}");
            }
            for (int i = 0; i < cells.Length; i++) cells[i] = cells[i].Replace("\\n", "\n");
            rows.Add(new(cells));
        }
        if (rows.Count > 0) FindColumns(rows[0].strings);
        return [.. rows];
    }

    static void FindColumns(string[] _header)
    {
        locLanguageCellIndexIds = new() { [LocLanguages.English] = 0 };
        foreach (var language in languages.Skip(1))
        {
            int column = Array.FindIndex(_header, cell => cell.Equals(language.ToString(), StringComparison.OrdinalIgnoreCase));
            if (column < 0)
                Debug.LogError($"Could not find \"{language}\" in the Localisation Strings file. Did you rename this language? Please ensure both it and the entry in {nameof(LocLanguages)} match up. Defaulting to English text for this language.");
            locLanguageCellIndexIds[language] = Math.Max(column, 0);
        }
    }
}
