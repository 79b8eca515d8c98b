namespace Larkspur.UIPanels;

// The way back: sets of panels that were on screen together.
public partial class UIPanelService
{
    readonly Stack<PanelSet> navHistory = [];

    /// <summary>Makes what is on screen now a step of the history.</summary>
    public PanelSet PushNavigationState()
    {
        var now = ActivePanels.Clone();
        navHistory.Push(now);
        return now;
    }

    public PanelSet PopNavigationState() => navHistory.TryPop(out var top) ? top : throw NothingPushed();

    public PanelSet PeekNavigationState() => navHistory.TryPeek(out var top) ? top : throw NothingPushed();

    static InvalidOperationException NothingPushed() => new("No panel sets pushed to navigation");

    /// <summary>Leaves the latest step and shows exactly the one before it.</summary>
    public PanelSet NavigateBack()
    {
        PopNavigationState();
        var before = PeekNavigationState();
        ShowPanelSetOnly(before);
        return before;
    }

    /// <summary>Goes back to the latest step with a panel; to the first of all, which leaves the history, if none has it.</summary>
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
}
