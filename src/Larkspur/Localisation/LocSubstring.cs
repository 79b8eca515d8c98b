using Engine;

namespace Larkspur.Localisation;

/// <summary>What stands in a text for one of its placeholders: another text of the tables, or words as they are.</summary>
public sealed class LocSubstring
{
    /// <summary>0 for literal words.</summary>
    [Authored] int locHashId;
    [Authored] string? userDefinedSubstringText = "";
    LocSubstring?[]? locSubstringsForLocId;

    public LocSubstring() { }
    public LocSubstring(int _locHashId) => Set(_locHashId);
    public LocSubstring(LocID? _locId) => Set(_locId);
    public LocSubstring(string? _text) => Set(_text);

    /// <summary>The words that are put in, in the current language.</summary>
    public string SubString
    {
        get
        {
            if (locHashId == 0 && userDefinedSubstringText is null) return "";
            string text = locHashId != 0 ? LocManager.GetTextViaLocHashID(locHashId) : userDefinedSubstringText!;
            return LocManager.AppendSubstringToString(text, locSubstringsForLocId);
        }
    }

    public void Set(int _locHashId) => (locHashId, userDefinedSubstringText, locSubstringsForLocId) = (_locHashId, "", null);

    public void Set(LocID? _locId) => Set((int)_locId);

    public void Set(string? _text) => (locHashId, userDefinedSubstringText, locSubstringsForLocId) = (0, _text, null);

    public static implicit operator LocSubstring(int _locHashId) => new(_locHashId);
    public static implicit operator LocSubstring(LocID? _locId) => new(_locId);
    public static implicit operator LocSubstring(string? _text) => new(_text);

    public override bool Equals(object? _other) => _other is LocSubstring other && other.SubString == SubString;

    public override int GetHashCode() => SubString.GetHashCode();
}
