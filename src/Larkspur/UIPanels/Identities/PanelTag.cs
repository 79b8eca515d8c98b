namespace Larkspur.UIPanels;

/// <summary>Names a group of panels that are shown or hidden together.</summary>
public readonly struct PanelTag(string? _panelTag)
{
    readonly string? panelTag = _panelTag;

    public static readonly PanelTag None;

    public static implicit operator PanelTag(string? _panelTag) => new(_panelTag);

    /// <summary>Reads a tag as content writes it.</summary>
    public static PanelTag Parse(string _panelTag) => new(_panelTag);

    public static bool operator ==(PanelTag _left, PanelTag _right) => PanelID.OrNone(_left.panelTag) == PanelID.OrNone(_right.panelTag);

    public static bool operator !=(PanelTag _left, PanelTag _right) => !(_left == _right);

    public override bool Equals(object? _other) => _other is PanelTag other && this == other;

    public override int GetHashCode() => panelTag?.GetHashCode() ?? 0;

    public override string ToString() => PanelID.OrNone(panelTag) ?? "None";
}
