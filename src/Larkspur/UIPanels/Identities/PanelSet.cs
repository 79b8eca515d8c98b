namespace Larkspur.UIPanels;

/// <summary>Panels that are on screen together: those of now, or those of a step back.</summary>
public sealed class PanelSet : HashSet<PanelID>
{
    public PanelSet() { }

    public PanelSet(IEnumerable<PanelID> _ids) : base(_ids) { }

    public PanelSet Clone() => new(this);
}
