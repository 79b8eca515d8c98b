namespace Larkspur.UIPanels;

public partial class UIPanelService
{
    /// <param name="_closeResult">What whoever asked for the popup gets to know.</param>
    /// <returns>The panel; none once the service itself is gone.</returns>
    public virtual UIPanel? Hide(PanelID _panelId, string _closeResult = UIPanel.PopupResult_Cancel)
    {
        if (Object.IsDestroyed) return null;
        var panel = GetPanel(_panelId);
        panel.Hide(_closeResult);
        ActivePanels.Remove(_panelId);
        return panel;
    }

    public virtual void Hide(UIPanel? _panel)
    {
        if (_panel != null) Hide(_panel.PanelId);
    }

    /// <summary>Hides the panels with a tag that are on.</summary>
    /// <returns>The first of them, if there was any.</returns>
    public virtual UIPanel? Hide(PanelTag _tag)
    {
        UIPanel? first = null;
        foreach (var id in panelTagLookup.GetValueOrDefault(_tag, []))
        {
            if (!IsOn(id)) continue;
            var hidden = Hide(id);
            first ??= hidden;
        }
        return first;
    }

    /// <inheritdoc cref="Hide(PanelTag)"/>
    /// <exception cref="InvalidOperationException">None was on.</exception>
    public virtual UIPanel Hide(PanelTag[] _tags)
    {
        UIPanel? first = null;
        foreach (var tag in _tags)
        {
            var hidden = Hide(tag);
            first ??= hidden;
        }
        return first ?? throw new InvalidOperationException("No panels found with any of the given tags");
    }

    public virtual void HideAll() => HideWhere(static _ => true);

    public virtual void HideAllExcept(PanelID _panelId) => HideWhere(id => id != _panelId);

    public virtual void HideAllExcept(PanelID[] _panelIds) => HideWhere(id => !_panelIds.Contains(id));

    void HideWhere(Predicate<PanelID> _goes)
    {
        foreach (var id in (PanelID[])[.. loadedPanelLookup.Keys])
            if (_goes(id)) Hide(id);
    }

    public virtual void HideTaggedExcept(PanelTag _tag, PanelID _panelId)
    {
        foreach (var id in panelTagLookup.GetValueOrDefault(_tag, []))
            if (id != _panelId) Hide(id);
    }
}
