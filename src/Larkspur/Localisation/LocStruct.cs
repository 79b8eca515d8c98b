using Engine;

namespace Larkspur.Localisation;

/// <summary>One text to show: its id, and what stands in it for [0], [1] … and colours the parts marked {0}, {1} …</summary>
public struct LocStruct(LocID? _locId, LocSubstring?[]? _locSubstrings = null, Color[]? _highlightedTextColours = null)
{
    public LocID? locId = _locId;
    public LocSubstring?[]? locSubstrings = _locSubstrings;
    public Color[]? highlightedTextColours = _highlightedTextColours;

    public static implicit operator LocStruct(int _hash) => new(new LocID(_hash));

    public static implicit operator LocStruct(LocID? _id) => new(_id);

    public static implicit operator LocStruct(string _idText) => new(new LocID(_idText));
}
