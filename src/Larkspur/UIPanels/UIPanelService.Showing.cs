using Engine;

namespace Larkspur.UIPanels;

public partial class UIPanelService
{
    /// <param name="_pushNavigationState">Adds the panels that are then on screen to the navigation history.</param>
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

    /// <summary>Hides all panels on screen, except those that ignore this, and shows a panel.</summary>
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

    /// <summary>Hides some panels and shows others; panels in both lists are only shown.</summary>
    /// <returns>The first panel shown or, if there is none to show, the first hidden.</returns>
    public UIPanel? TransitionMultiple(IEnumerable<PanelID>? _panelsToShow, IEnumerable<PanelID>? _panelsToHide = null,
        bool _pushNavigationState = false)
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

    /// <summary>Shows all panels of a set, in addition to those on screen.</summary>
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

    /// <param name="_closeResult">The result for whoever requested the popup.</param>
    /// <returns>The panel; null once the service itself is destroyed.</returns>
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
    /// <returns>The first of them; null if there were none.</returns>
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

    // The navigation history: sets of panels that were on screen together.

    readonly Stack<PanelSet> navHistory = [];

    /// <summary>Adds the panels on screen to the history.</summary>
    public PanelSet PushNavigationState()
    {
        var now = ActivePanels.Clone();
        navHistory.Push(now);
        return now;
    }

    public PanelSet PopNavigationState() => navHistory.TryPop(out var top) ? top : throw NothingPushed();

    public PanelSet PeekNavigationState() => navHistory.TryPeek(out var top) ? top : throw NothingPushed();

    static InvalidOperationException NothingPushed() => new("No panel sets pushed to navigation");

    /// <summary>Drops the latest step and shows exactly the one before it.</summary>
    public PanelSet NavigateBack()
    {
        PopNavigationState();
        var before = PeekNavigationState();
        ShowPanelSetOnly(before);
        return before;
    }

    /// <summary>
    /// Goes back to the latest step that includes a panel. If there is none, shows the first step and empties the history.
    /// </summary>
    public PanelSet NavigateBackTo(PanelID _panelId) =>
        NavigateBackTo(set => set.Contains(_panelId), $"No panel found in nav history with id: {_panelId}");

    /// <inheritdoc cref="NavigateBackTo(PanelID)"/>
    public PanelSet NavigateBackTo(PanelTag _tag) =>
        NavigateBackTo(set => set.Any(id => GetPanel(id).HasTag(_tag)), $"No panel found in nav history with tag: {_tag}");

    /// <inheritdoc cref="NavigateBackTo(PanelID)"/>
    public PanelSet NavigateBackTo(PanelTag[] _tags) =>
        NavigateBackTo(set => set.Any(id => GetPanel(id).HasTag(_tags)), "No panel found in nav history with any of the given tags.");

    PanelSet NavigateBackTo(Predicate<PanelSet> _fits, string _failure)
    {
        PanelSet? reached = null;
        while (navHistory.TryPeek(out var top))
        {
            reached = top;
            if (_fits(top)) break;
            navHistory.Pop();
        }
        if (reached is null) throw new InvalidOperationException(_failure);
        ShowPanelSetOnly(reached);
        return reached;
    }

    public void ClearNavHistory() => navHistory.Clear();

    // The queue of popups.

    readonly Queue<PanelID> popupQueue = [];

    /// <summary>More than one only if popups are on top of each other.</summary>
    int unansweredPopups;

    /// <summary>Shows a popup once all open and queued ones have been answered.</summary>
    /// <param name="_clearQueue">Cancels all queued popups, and shows this one on top of the open one.</param>
    internal void ShowPopup(PanelID _popupId, bool _clearQueue)
    {
        if (_clearQueue)
        {
            popupQueue.Clear();
            foreach (var panel in Snapshot()) panel.ClearPopupQueue(_clearLastEntry: panel.PanelId != _popupId);
        }
        if (_clearQueue || unansweredPopups == 0) ShowPopupOnTop(_popupId).Forget();
        else popupQueue.Enqueue(_popupId);
    }

    /// <summary>Shows a popup on top of any open one. When the last open popup has been answered, the queued ones follow.</summary>
    internal async Task ShowPopupOnTop(PanelID _popupId)
    {
        do
        {
            unansweredPopups++;
            // If one popup fails, the next ones are still shown.
            try { await Present(_popupId); }
            catch (OperationCanceledException) { }
            catch (Exception error) { EngineLog.Exception(error, this); }
            unansweredPopups--;
        }
        while (unansweredPopups == 0 && popupQueue.TryDequeue(out _popupId));
    }

    /// <summary>Shows a popup with its oldest request, and completes when that is answered.</summary>
    async Task Present(PanelID _popupId)
    {
        // Whatever fails here, the request is taken out of the panel's queue, so that its caller gets an answer.
        try { Show(_popupId, false); }
        catch (Exception error) { EngineLog.Exception(error, this); }
        var popup = GetPanel(_popupId);
        popup.Transform.SetAsLastSibling();         // on top of any that is still open
        try { popup.ApplyQueuedPopupSettings(); }
        catch (Exception error) { EngineLog.Exception(error, popup); }      // it is open, and can be closed like any other
        await popup.WaitPopupAsync();
    }

    /// <summary>Removes all entries of a popup from the queue.</summary>
    public virtual void RemovePanelFromPopupQueue(PanelID _panelId)
    {
        for (int left = popupQueue.Count; left > 0; left--)
            if (popupQueue.Dequeue() is var id && id != _panelId) popupQueue.Enqueue(id);
    }
}
