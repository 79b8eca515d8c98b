using System.Globalization;
using Engine;
using Larkspur.LocalisationOverrides;

namespace Larkspur.Localisation;

/// <summary>
/// Names a text of the localisation tables by the hash of its id text. 0 is the empty id, whose text is empty. Where only the
/// hash is known, "#" and the number stand for the id text, in tables as well.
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

    /// <summary>Reads an id as content writes it.</summary>
    public static LocID Parse(string _idText) => new(_idText);

    /// <summary>The hash behind an id text.</summary>
    public static int HashOf(ReadOnlySpan<char> _idText)
    {
        // Code holds some hashes as unsigned numbers.
        if (_idText is ['#', .. var number] && long.TryParse(number, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out long hash) && hash is >= int.MinValue and <= uint.MaxValue)
            return unchecked((int)hash);
        return TextHash.Of(_idText);
    }
}
