using Engine;

namespace Larkspur.UIPanels;

public partial class UIPanelService
{
    /// <param name="_pushNavigationState">Makes what is on screen then a step of the navigation history.</param>
    public virtual UIPanel Show(PanelID _panelId, bool _pushNavigationState = false)
    {
        var panel = loadedPanelLookup.TryGetValue(_panelId, out var loaded) ? loaded : LoadOnDemand(_panelId);
        panel.Show();
        ActivePanels.Add(_panelId);
        if (_pushNavigationState) PushNavigationState();
        return panel;
    }

    /// <summary>Shows all panels with a tag.</summary>
    /// <returns>The first of them.</returns>
    public virtual UIPanel Show(PanelTag _tag, bool _pushNavigationState = false) =>
        ShowTagged([_tag], _pushNavigationState) ?? throw new InvalidOperationException($"No panels found with the tag: {_tag}");

    /// <summary>Shows all panels with any of the tags.</summary>
    /// <returns>The first of them.</returns>
    public virtual UIPanel Show(bool _pushNavigationState, params PanelTag[] _tags) =>
        ShowTagged(_tags, _pushNavigationState) ?? throw new InvalidOperationException("No panels found with any of the given tags");

    UIPanel? ShowTagged(PanelTag[] _tags, bool _pushNavigationState)
    {
        UIPanel? first = null;
        foreach (var tag in _tags)
        {
            if (!panelTagLookup.TryGetValue(tag, out var ids)) continue;
            foreach (var id in ids)
            {
                var shown = Show(id, false);
                first ??= shown;
            }
        }
        if (first != null && _pushNavigationState) PushNavigationState();
        return first;
    }

    /// <summary>Hides what is on screen, except for panels that ignore it, and shows a panel.</summary>
    public virtual UIPanel ShowOnly(PanelID _panelId, bool _pushNavigationState = false)
    {
        HideOthers(panel => panel.PanelId == _panelId);
        return Show(_panelId, _pushNavigationState);
    }

    /// <inheritdoc cref="ShowOnly(PanelID, bool)"/>
    public virtual UIPanel ShowOnly(PanelTag _tag, bool _pushNavigationState = false)
    {
        HideOthers(panel => panel.HasTag(_tag));
        return Show(_tag, _pushNavigationState);
    }

    /// <inheritdoc cref="ShowOnly(PanelID, bool)"/>
    public virtual UIPanel ShowOnly(bool _pushNavigationState, params PanelTag[] _tags)
    {
        HideOthers(panel => panel.HasTag(_tags));
        return Show(_pushNavigationState, _tags);
    }

    void HideOthers(Predicate<UIPanel> _stays)
    {
        foreach (var id in GetActivePanelIds())
        {
            var panel = GetPanel(id);
            if (!panel.IgnoreAutoHide && !_stays(panel)) Hide(id);
        }
    }

    /// <summary>Hides some panels and shows others; what is in both lists is only shown.</summary>
    /// <returns>The first panel shown or, if there is none to show, the first hidden.</returns>
    public UIPanel? TransitionMultiple(IEnumerable<PanelID>? _panelsToShow, IEnumerable<PanelID>? _panelsToHide = null, bool _pushNavigationState = false)
    {
        PanelSet toShow = new(_panelsToShow ?? []), toHide = new(_panelsToHide ?? []);
        toHide.ExceptWith(toShow);
        UIPanel? first = null;
        foreach (var id in toHide)
            if (IsOn(id)) first ??= Hide(id);
        if (toShow.Count > 0) first = null;
        foreach (var id in toShow)
        {
            var shown = Show(id, false);
            first ??= shown;
        }
        if (_pushNavigationState) PushNavigationState();
        return first;
    }

    /// <summary>Shows each panel of a set beside what is on screen.</summary>
    public void ShowPanelSet(PanelSet _panelSet)
    {
        foreach (var id in _panelSet) Show(id, false);
    }

    /// <summary>Shows exactly the panels of a set.</summary>
    public void ShowPanelSetOnly(PanelSet _panelSet)
    {
        foreach (var id in GetActivePanelIds())
            if (!_panelSet.Contains(id)) Hide(id);
        ShowPanelSet(_panelSet);
    }

    UIPanel LoadOnDemand(PanelID _panelId)
    {
        if (!Settings.LoadPanelsOnDemand) throw new InvalidOperationException($"Could not find any panel with id: {_panelId}");
        var reference = panelReferenceLookup[_panelId];
        var panel = Create(reference, _panelId, panelDisplayTargets[_panelId]);
        panel.OnPanelOff.AddListener(() =>
        {
            loadedPanelLookup.Remove(_panelId);
            reference.ReleaseInstance(panel);
        });
        panel.Init();
        return panel;
    }

    bool IsOn(PanelID _panelId) => loadedPanelLookup.TryGetValue(_panelId, out var panel) && panel.IsActiveAndEnabled;
}
