using System.Collections.Concurrent;
using System.Text;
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
    static ConcurrentDictionary<int, Func<LocLanguages, string>> addedRows = [];

    /// <summary>The number of built-in tables.</summary>
    public static int LocTablesCount => Configuration.LocStringsTablesFilePaths.Length;

    /// <summary>All rows, by table and row number. Loads the built-in tables if none are loaded yet.</summary>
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
                throw new InvalidOperationException(
                    $"Could not open Loc Table file Resources/{path}. Try to re-import the file in the editor. {error.Message}", error);
            }
        }
        allLanguageStrings = loaded;
        ChooseLanguage().Forget();
    }

    /// <summary>Replaces all earlier tables with these, then chooses the language.</summary>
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

    /// <summary>
    /// Adds a text that isn't in any table, such as a line of a screenplay. The function is called when the text is shown.
    /// </summary>
    /// <remarks>May be called on any thread.</remarks>
    public static void AddRow(LocID _id, Func<LocLanguages, string> _textIn) => addedRows[_id.locId] = _textIn;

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
                // If the first line doesn't have all languages, the table isn't meant to have them.
                if (number == 0) checksColumns = false;
                else
                    Debug.LogError($"Error parsing '{_table.Name}.csv' line {number}: Incorrect number of columns (has {cells.Length}, "
                        + $"expected {languages.Length})\n{line}");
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
                Debug.LogError($"Could not find \"{language}\" in the Localisation Strings file. Did you rename this language? Please "
                    + $"ensure both it and the entry in {nameof(LocLanguages)} match up. Defaulting to English text for this language.");
            locLanguageCellIndexIds[language] = Math.Max(column, 0);
        }
    }

    // Finding texts. A lookup never throws: the text itself says what went wrong.

    public static string GetTextViaLocHashID(int _locHashId) => GetTextViaLocHashID((LocStruct)_locHashId);

    public static string GetTextViaLocHashID(int _locHashId, LocLanguages _language) =>
        GetTextViaLocHashID((LocStruct)_locHashId, _language);

    public static string GetTextViaLocHashID(LocStruct _loc)
    {
        TryGetTextViaLocHashID(_loc, out string text);
        return text;
    }

    public static string GetTextViaLocHashID(LocStruct _loc, LocLanguages _language)
    {
        TryGetTextViaLocHashID(_loc, _language, out string text);
        return text;
    }

    public static LocStatus TryGetTextViaLocHashID(int _locHashId, out string _text) =>
        TryGetTextViaLocHashID((LocStruct)_locHashId, out _text);

    public static LocStatus TryGetTextViaLocHashID(LocStruct _loc, out string _text) => FindText(_loc, null, out _text);

    public static LocStatus TryGetTextViaLocHashID(LocStruct _loc, LocLanguages _language, out string _text) =>
        FindText(_loc, _language, out _text);

    /// <summary>An id from a text that is only known at run time.</summary>
    public static LocID GetLocIdWithIdAsString(string? _idText)
    {
        if (string.IsNullOrEmpty(_idText)) Debug.LogError("Cannot get a LocId with a null or empty string.");
        return new(_idText ?? "");
    }

    public static bool IsLanguageRightToLeft() => IsLanguageRightToLeft(CurrentLanguage);

    public static bool IsLanguageRightToLeft(LocLanguages _language) => LocLanguagesInfo.RightToLeftLanguages.Contains(_language);

    /// <summary>Replaces each [n] with its substitute. If that has no text, [n] stays.</summary>
    internal static string AppendSubstringToString(string _text, LocSubstring?[]? _substitutes)
    {
        for (int i = 0; i < _substitutes?.Length; i++)
            if (_substitutes[i]?.SubString is { Length: > 0 } words) _text = _text.Replace($"[{i}]", words);
        return _text;
    }

    static string Colour(string _text, Color[] _colours)
    {
        for (int i = 0; i < _colours.Length; i++) _text = _text.Replace($"{{{i}}}", TagOf(_colours[i]));
        return _text.Replace("{/}", "</color>");
    }

    static string TagOf(Color _colour)
    {
        var tag = new StringBuilder("<color=#");
        foreach (float part in (ReadOnlySpan<float>)[_colour.r, _colour.g, _colour.b, _colour.a])
            tag.Append(((int)MathF.Ceiling(Math.Clamp(part, 0, 1) * 255)).ToString("X2"));
        return tag.Append('>').ToString();
    }

    /// <param name="_language">Null for the current one, which the first lookup of all may choose.</param>
    static LocStatus FindText(LocStruct _loc, LocLanguages? _language, out string _text)
    {
        var status = PrivateTryGetTextViaLocHashID(_loc.locId, _language, out _text);
        if (status != LocStatus.Success) return status;
        _text = AppendSubstringToString(_text, _loc.locSubstrings);
        if (_loc.highlightedTextColours is { } colours) _text = Colour(_text, colours);
        return status;
    }

    static LocStatus PrivateTryGetTextViaLocHashID(int _locHashId, LocLanguages? _language, out string _text)
    {
        if (rowIds.TryGetRowID(_locHashId, out int table, out int row)) return TryGetTextViaLocTableLine(table, row, _language, out _text);
        if (addedRows.TryGetValue(_locHashId, out var textIn))
        {
            _text = textIn(_language ?? CurrentLanguage);
            return LocStatus.Success;
        }
        var builtIn = LocIdsHelper.HashToRowsDictionaryReferences;
        for (table = 0; table < Math.Min(LocTablesCount, builtIn.Length); table++)
            if (builtIn[table].TryGetValue(_locHashId, out row)) return TryGetTextViaLocTableLine(table, row, _language, out _text);
        _text = LocTablesCount == 1
            ? $"Bad Loc Hash ID. This Loc Hash ID doesn't seem to exist in the {LocStringsTableFullFileName} file anymore. "
                + "Please double check. You can likely fix this issue by reimporting the Localisation Table File from Google."
            : $"Bad Loc Hash ID. This Loc Hash ID doesn't seem to exist in the "
                + $"'{LocStringsTableFullFileName}, {string.Join(", ", Configuration.LocStringsTablesFilePaths)}' files anymore. "
                + "Please double check. "
                + "You may be able to fix this issue by reimporting the Default Localisation Table File from Google.";
        return LocStatus.BadLocHashId;
    }

    static LocStatus TryGetTextViaLocTableLine(int _table, int _row, LocLanguages? _language, out string _text)
    {
        _text = "";
        if (_row == 0) return LocStatus.Success;
        var tables = AllLanguageStrings;
        if (_row < 0 || _table >= tables.Length || _row >= tables[_table].Length)
        {
            string file = _table < LocTablesCount ? Configuration.LocStringsTablesFilePaths[_table] + ".csv" : LocStringsTableFullFileName;
            _text = $"Bad Row ID. Searched for Row {_row}, but could not find it in the {file} file. "
                + "Please double check you haven't removed it. "
                + "You can likely fix this issue by reimporting the Localisation Table File from Google.";
            return LocStatus.BadLocTableLine;
        }
        var language = _language ?? CurrentLanguage;
        _text = tables[_table][_row].strings.ElementAtOrDefault(locLanguageCellIndexIds.GetValueOrDefault(language)) ?? "";
        if (_text.Length > 0) return LocStatus.Success;
        _text = $"Row {_row} does not contain any text for Language [{language}] in the {LocStringsTableFullFileName} file. "
            + "Please insert some data. You might be able to fix this issue by reimporting the Localisation Table File from Google.";
        return LocStatus.NoTextFoundForLanguage;
    }

    /// <summary>One row of a table: its texts in the order of the columns.</summary>
    public readonly record struct LanguageStrings(string[] strings);

    /// <summary>How a lookup ended.</summary>
    public enum LocStatus { Success, BadLocHashId, BadLocTableLine, NoTextFoundForLanguage }
}
