using System.Collections;
using Engine;

namespace Larkspur.UIPanels;

// What happens once this panel goes, and when it goes by itself.
public partial class UIPanel
{
    /// <summary>Shows another panel as soon as this one begins to disappear.</summary>
    /// <returns>The other panel, so that calls can be chained.</returns>
    public UIPanel ThenShow(PanelID _panelId, bool _pushNavigationState = false) =>
        WhenHidden(UIPanelService.GetPanel(_panelId), () => UIPanelService.Show(_panelId, _pushNavigationState));

    /// <inheritdoc cref="ThenShow(PanelID, bool)"/>
    public UIPanel ThenShow(PanelTag _tag, bool _pushNavigationState = false) =>
        WhenHidden(UIPanelService.GetPanel(_tag), () => UIPanelService.Show(_tag, _pushNavigationState));

    /// <inheritdoc cref="ThenShow(PanelID, bool)"/>
    public UIPanel ThenShow(bool _pushNavigationState, params PanelTag[] _tags) =>
        WhenHidden(UIPanelService.GetPanel(_tags), () => UIPanelService.Show(_pushNavigationState, _tags));

    /// <summary>Shows another panel alone as soon as this one begins to disappear.</summary>
    /// <returns>The other panel, so that calls can be chained.</returns>
    public UIPanel ThenShowOnly(PanelID _panelId, bool _pushNavigationState = false) =>
        WhenHidden(UIPanelService.GetPanel(_panelId), () => UIPanelService.ShowOnly(_panelId, _pushNavigationState));

    /// <inheritdoc cref="ThenShowOnly(PanelID, bool)"/>
    public UIPanel ThenShowOnly(PanelTag _tag, bool _pushNavigationState = false) =>
        WhenHidden(UIPanelService.GetPanel(_tag), () => UIPanelService.ShowOnly(_tag, _pushNavigationState));

    /// <inheritdoc cref="ThenShowOnly(PanelID, bool)"/>
    public UIPanel ThenShowOnly(bool _pushNavigationState, params PanelTag[] _tags) =>
        WhenHidden(UIPanelService.GetPanel(_tags), () => UIPanelService.ShowOnly(_pushNavigationState, _tags));

    UIPanel WhenHidden(UIPanel _next, Action _then)
    {
        void Follow()
        {
            OnPanelHidden.RemoveListener(Follow);
            _then();
        }
        OnPanelHidden.AddListener(Follow);
        return _next;
    }

    /// <summary>Hides the panel when the wait is over, unless it is switched off by then.</summary>
    public UIPanel HideWhen(FrameCondition _waitInstruction)
    {
        ArgumentNullException.ThrowIfNull(_waitInstruction);
        StartRoutine(HideAfter(() => _waitInstruction.KeepsWaiting));
        return this;
    }

    /// <inheritdoc cref="HideWhen(FrameCondition)"/>
    public UIPanel HideWhen(Routine _waitRoutine)
    {
        ArgumentNullException.ThrowIfNull(_waitRoutine);
        StartRoutine(HideAfter(() => _waitRoutine.IsRunning));
        return this;
    }

    /// <inheritdoc cref="HideWhen(FrameCondition)"/>
    public UIPanel HideWhen(Task _task)
    {
        ArgumentNullException.ThrowIfNull(_task);
        return HideWhen(new TaskYieldInstruction(_task));
    }

    // Asks by itself instead of yielding the condition, so that the failure of a task ends the routine.
    IEnumerator HideAfter(Func<bool> _keepsWaiting)
    {
        while (_keepsWaiting()) yield return null;
        UIPanelService.Hide(PanelId);
    }
}
