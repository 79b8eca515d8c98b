namespace Larkspur.UIPanels;

/// <summary>Identifies a screen or popup. A blank id means none: <c>==</c> treats all blank ids as equal, but dictionaries don't.</summary>
public readonly struct PanelID(string? _panelId) : IComparable<PanelID>, IEquatable<PanelID>
{
    readonly string? panelId = _panelId;

    /// <summary>Means no panel.</summary>
    public static readonly PanelID None;

    public static implicit operator PanelID(string? _panelId) => new(_panelId);

    /// <summary>Parses an id as written in content.</summary>
    public static PanelID Parse(string _panelId) => new(_panelId);

    public static bool operator ==(PanelID _left, PanelID _right) => OrNone(_left.panelId) == OrNone(_right.panelId);

    public static bool operator !=(PanelID _left, PanelID _right) => !(_left == _right);

    public bool Equals(PanelID _other) => panelId == _other.panelId;

    public override bool Equals(object? _other) => _other is PanelID other && this == other;

    public override int GetHashCode() => panelId?.GetHashCode() ?? 0;

    public override string ToString() => OrNone(panelId) ?? "None";

    /// <summary>Ids without text come last.</summary>
    public int CompareTo(PanelID _other)
    {
        if (panelId is null || _other.panelId is null) return (panelId is null).CompareTo(_other.panelId is null);
        return string.CompareOrdinal(panelId, _other.panelId);
    }

    internal static string? OrNone(string? _text) => string.IsNullOrWhiteSpace(_text) ? null : _text;
}

/// <summary>Panels that are on screen together, now or at an earlier step of the navigation.</summary>
public sealed class PanelSet : HashSet<PanelID>
{
    public PanelSet() { }

    public PanelSet(IEnumerable<PanelID> _ids) : base(_ids) { }

    public PanelSet Clone() => new(this);
}

/// <summary>Names a group of panels that are shown or hidden together.</summary>
public readonly struct PanelTag(string? _panelTag)
{
    readonly string? panelTag = _panelTag;

    public static readonly PanelTag None;

    public static implicit operator PanelTag(string? _panelTag) => new(_panelTag);

    /// <summary>Parses a tag as written in content.</summary>
    public static PanelTag Parse(string _panelTag) => new(_panelTag);

    public static bool operator ==(PanelTag _left, PanelTag _right) => PanelID.OrNone(_left.panelTag) == PanelID.OrNone(_right.panelTag);

    public static bool operator !=(PanelTag _left, PanelTag _right) => !(_left == _right);

    public override bool Equals(object? _other) => _other is PanelTag other && this == other;

    public override int GetHashCode() => panelTag?.GetHashCode() ?? 0;

    public override string ToString() => PanelID.OrNone(panelTag) ?? "None";
}
