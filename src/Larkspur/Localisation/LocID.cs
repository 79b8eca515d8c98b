using System.Globalization;
using Engine;
using Larkspur.LocalisationOverrides;

namespace Larkspur.Localisation;

/// <summary>
/// Identifies a text in the localisation tables by the hash of its id text. 0 is the empty id, whose text is empty. If only the
/// hash is known, write "#" and the number instead of the id text, in tables as well.
/// </summary>
public sealed class LocID
{
    public int locId;

    public LocID() { }

    public LocID(int _locIdAsHashValue) => locId = _locIdAsHashValue;

    public LocID(string _locIdAsString) => locId = HashOf(_locIdAsString);

    public static implicit operator int(LocID? _id)
    {
        if (_id is not null) return _id.locId;
        Debug.LogError("LocID is unassigned. Defaulting to Empty_Loc_String.");
        return 0;
    }

    public static implicit operator LocID(int _hash) => new(_hash);

    public static implicit operator LocID(string _idText) => new(_idText);

    /// <summary>Parses an id as written in content.</summary>
    public static LocID Parse(string _idText) => new(_idText);

    /// <summary>The hash of an id text.</summary>
    public static int HashOf(ReadOnlySpan<char> _idText)
    {
        // Some hashes in code are unsigned numbers.
        if (_idText is ['#', .. var number]
            && long.TryParse(number, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out long hash)
            && hash is >= int.MinValue and <= uint.MaxValue)
            return unchecked((int)hash);
        return TextHash.Of(_idText);
    }
}

/// <summary>What replaces a placeholder in a text: another text from the tables, or literal words.</summary>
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

    /// <summary>The replacement in the current language.</summary>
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

/// <summary>One text to show: its id, the replacements for [0], [1] …, and the colours of the parts marked {0}, {1} …</summary>
public struct LocStruct(LocID? _locId, LocSubstring?[]? _locSubstrings = null, Color[]? _highlightedTextColours = null)
{
    public LocID? locId = _locId;
    public LocSubstring?[]? locSubstrings = _locSubstrings;
    public Color[]? highlightedTextColours = _highlightedTextColours;

    public static implicit operator LocStruct(int _hash) => new(new LocID(_hash));

    public static implicit operator LocStruct(LocID? _id) => new(_id);

    public static implicit operator LocStruct(string _idText) => new(new LocID(_idText));
}
