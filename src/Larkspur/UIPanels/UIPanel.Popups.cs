using System.Collections;
using Engine;

namespace Larkspur.UIPanels;

// Any panel can be shown as a popup: the service shows one after another, and whoever asked gets to know how it was closed.
public partial class UIPanel
{
    readonly Queue<PopupSettings> QueuedPopupSettings = [];

    /// <summary>The request on screen.</summary>
    PopupSettings visiblePopupSettings = new();

    /// <summary>The request that is being prepared.</summary>
    [NotAuthored] protected PopupSettings CurrentPopupSettings { get; private set; } = new();

    /// <summary>Fills the panel with what a request asks for.</summary>
    protected virtual void ApplyPopupSettings(PopupSettings _settings) { }

    /// <summary>Calls back once the request that is being prepared is on screen.</summary>
    public UIPanel OnPopupShown(Action<UIPanel> _callback)
    {
        CurrentPopupSettings.OnShown = _callback;
        return this;
    }

    /// <param name="_onClosed">Gets what the popup was closed with; not called when the request is cancelled.</param>
    /// <param name="_clearQueue">Shows it at once and cancels all that wait.</param>
    public void ShowPopup(Action<string>? _onClosed = null, bool _clearQueue = false) =>
        TellWhenClosed(ShowPopupAsync(_clearQueue), _onClosed).Forget();

    static async Task TellWhenClosed(Task<string> _closed, Action<string>? _onClosed)
    {
        string result = await _closed;
        _onClosed?.Invoke(result);
    }

    /// <summary>Shows the popup when its turn comes. For what comes by itself; a press is answered on top.</summary>
    /// <param name="_clearQueue">Shows it at once and cancels all that wait.</param>
    /// <returns>What it was closed with: "Confirm", "Cancel" or a word of its own.</returns>
    public Task<string> ShowPopupAsync(bool _clearQueue = false, CancellationToken _cancellationToken = default)
    {
        var answer = QueueRequest(_cancellationToken);                  // before it is shown: it may be closed at once
        UIPanelService.ShowPopup(PanelId, _clearQueue);
        return answer;
    }

    /// <summary>Shows the popup at once, over any that is open; those that wait keep their turn. For what answers a press.</summary>
    /// <inheritdoc cref="ShowPopup" path="/param[@name='_onClosed']"/>
    public void ShowPopupOnTop(Action<string>? _onClosed = null) => TellWhenClosed(ShowPopupOnTopAsync(), _onClosed).Forget();

    /// <inheritdoc cref="ShowPopupOnTop" path="/summary"/>
    /// <inheritdoc cref="ShowPopupAsync" path="/returns"/>
    public Task<string> ShowPopupOnTopAsync()
    {
        var answer = QueueRequest(CancellationToken.None);
        for (int older = QueuedPopupSettings.Count - 1; older > 0; older--) QueuedPopupSettings.Enqueue(QueuedPopupSettings.Dequeue());
        UIPanelService.ShowPopupOnTop(PanelId).Forget();
        return answer;
    }

    Task<string> QueueRequest(CancellationToken _cancellationToken)
    {
        var request = CurrentPopupSettings;
        request.PopupCompletionSource?.Keep(PopupResult_Cancel);
        // Whoever asked goes on through the queue: the service still has to strike the panel off its list of active ones.
        request.PopupCompletionSource = new();
        QueuedPopupSettings.Enqueue(request);
        CurrentPopupSettings = new();
        return WaitPopupAsync(_cancellationToken, request);
    }

    /// <summary>What a request is closed with, or the one on screen; an empty text when nobody asked for it.</summary>
    public async Task<string> WaitPopupAsync(CancellationToken _cancellationToken = default, PopupSettings? _overridePopupSettings = null)
    {
        if ((_overridePopupSettings ?? visiblePopupSettings).PopupCompletionSource is not { } source) return "";
        using var registration = _cancellationToken.Register(() => source.Cancel(_cancellationToken));
        return await source.Task;
    }

    public void UI_ClosePopup_Confirm() => UIPanelService.Hide(PanelId, PopupResult_Confirm);

    public void UI_ClosePopup_Cancel() => UIPanelService.Hide(PanelId, PopupResult_Cancel);

    public void UI_ClosePopup_Custom(string _result) => UIPanelService.Hide(PanelId, _result);

    /// <summary>Brings the oldest request that waits onto the panel. Where the panel didn't open, the request ends with "Cancel".</summary>
    internal void ApplyQueuedPopupSettings()
    {
        if (!QueuedPopupSettings.TryDequeue(out var request)) return;

        // The popup was open already: whoever asked for that gets no other answer any more.
        visiblePopupSettings.PopupCompletionSource?.Keep(PopupResult_Cancel);
        visiblePopupSettings = request;
        if (IsPanelClosed || CurrentState == PanelTurningOffState)
        {
            // A locked panel, or one that closed itself at once: nobody could answer, and all later popups would wait.
            request.PopupCompletionSource?.Keep(PopupResult_Cancel);
            request.PopupCompletionSource = null;
            return;
        }
        ApplyPopupSettings(request);
        request.OnShown?.Invoke(this);
    }

    /// <summary>Cancels the requests that wait.</summary>
    /// <param name="_clearLastEntry">False keeps the newest.</param>
    internal void ClearPopupQueue(bool _clearLastEntry)
    {
        int kept = _clearLastEntry ? 0 : 1;
        while (QueuedPopupSettings.Count > kept) QueuedPopupSettings.Dequeue().PopupCompletionSource?.Cancel();
    }

    // What happens once this panel goes, and when it goes by itself.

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
