using System.Text;
using Engine;
using Larkspur.LocalisationOverrides;

namespace Larkspur.Localisation;

// Finding texts. A lookup never raises: what went wrong stands where the text would be.
public sealed partial class LocManager
{
    public static string GetTextViaLocHashID(int _locHashId) => GetTextViaLocHashID((LocStruct)_locHashId);

    public static string GetTextViaLocHashID(int _locHashId, LocLanguages _language) => GetTextViaLocHashID((LocStruct)_locHashId, _language);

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

    public static LocStatus TryGetTextViaLocHashID(int _locHashId, out string _text) => TryGetTextViaLocHashID((LocStruct)_locHashId, out _text);

    public static LocStatus TryGetTextViaLocHashID(LocStruct _loc, out string _text) => FindText(_loc, null, out _text);

    public static LocStatus TryGetTextViaLocHashID(LocStruct _loc, LocLanguages _language, out string _text) => FindText(_loc, _language, out _text);

    /// <summary>An id from a text that is only known while the game runs.</summary>
    public static LocID GetLocIdWithIdAsString(string? _idText)
    {
        if (string.IsNullOrEmpty(_idText)) Debug.LogError("Cannot get a LocId with a null or empty string.");
        return new(_idText ?? "");
    }

    public static bool IsLanguageRightToLeft() => IsLanguageRightToLeft(CurrentLanguage);

    public static bool IsLanguageRightToLeft(LocLanguages _language) => LocLanguagesInfo.RightToLeftLanguages.Contains(_language);

    /// <summary>Puts each substitute in the place of its [n]. Substitutes without text leave theirs.</summary>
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
        var builtIn = LocIdsHelper.HashToRowsDictionaryReferences;
        for (table = 0; table < Math.Min(LocTablesCount, builtIn.Length); table++)
            if (builtIn[table].TryGetValue(_locHashId, out row)) return TryGetTextViaLocTableLine(table, row, _language, out _text);
        _text = LocTablesCount == 1
            ? $"Bad Loc Hash ID. This Loc Hash ID doesn't seem to exist in the {LocStringsTableFullFileName} file anymore. Please double check. You can likely fix this issue by reimporting the Localisation Table File from Google."
            : $"Bad Loc Hash ID. This Loc Hash ID doesn't seem to exist in the '{LocStringsTableFullFileName}, {string.Join(", ", Configuration.LocStringsTablesFilePaths)}' files anymore. Please double check. You may be able to fix this issue by reimporting the Default Localisation Table File from Google.";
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
            _text = $"Bad Row ID. Searched for Row {_row}, but could not find it in the {file} file. Please double check you haven't removed it. You can likely fix this issue by reimporting the Localisation Table File from Google.";
            return LocStatus.BadLocTableLine;
        }
        var language = _language ?? CurrentLanguage;
        _text = tables[_table][_row].strings.ElementAtOrDefault(locLanguageCellIndexIds.GetValueOrDefault(language)) ?? "";
        if (_text.Length > 0) return LocStatus.Success;
        _text = $"Row {_row} does not contain any text for Language [{language}] in the {LocStringsTableFullFileName} file. Please insert some data. You might be able to fix this issue by reimporting the Localisation Table File from Google.";
        return LocStatus.NoTextFoundForLanguage;
    }
}
