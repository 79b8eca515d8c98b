using System.Collections;
using Engine;

namespace Larkspur.UIPanels;

// Any panel can be shown as a popup. The service shows popups one after another, and tells the caller how each was closed.
public partial class UIPanel
{
    readonly Queue<PopupSettings> QueuedPopupSettings = [];

    /// <summary>The request on screen.</summary>
    PopupSettings visiblePopupSettings = new();

    /// <summary>The request that is being prepared.</summary>
    [NotAuthored] protected PopupSettings CurrentPopupSettings { get; private set; } = new();

    /// <summary>Applies a request's settings to the panel.</summary>
    protected virtual void ApplyPopupSettings(PopupSettings _settings) { }

    /// <summary>Calls back once the request that is being prepared is on screen.</summary>
    public UIPanel OnPopupShown(Action<UIPanel> _callback)
    {
        CurrentPopupSettings.OnShown = _callback;
        return this;
    }

    /// <param name="_onClosed">Receives the popup's result. Not called if the request is cancelled.</param>
    /// <param name="_clearQueue">Shows it immediately and cancels all queued requests.</param>
    public void ShowPopup(Action<string>? _onClosed = null, bool _clearQueue = false) =>
        TellWhenClosed(ShowPopupAsync(_clearQueue), _onClosed).Forget();

    static async Task TellWhenClosed(Task<string> _closed, Action<string>? _onClosed)
    {
        string result = await _closed;
        _onClosed?.Invoke(result);
    }

    /// <summary>
    /// Shows the popup when its turn comes. For popups that open by themselves; to respond to a press, use
    /// <see cref="ShowPopupOnTop"/>.
    /// </summary>
    /// <param name="_clearQueue">Shows it immediately and cancels all queued requests.</param>
    /// <returns>The result with which it was closed: "Confirm", "Cancel" or a custom one.</returns>
    public Task<string> ShowPopupAsync(bool _clearQueue = false, CancellationToken _cancellationToken = default)
    {
        var answer = QueueRequest(_cancellationToken);                  // before it is shown, as it may be closed immediately
        UIPanelService.ShowPopup(PanelId, _clearQueue);
        return answer;
    }

    /// <summary>
    /// Shows the popup immediately, on top of any open one; queued popups keep their turn. Use this to respond to a press.
    /// </summary>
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
        // The caller resumes later, through the main thread's queue: the service still has to remove the panel from its active ones.
        request.PopupCompletionSource = new();
        QueuedPopupSettings.Enqueue(request);
        CurrentPopupSettings = new();
        return WaitPopupAsync(_cancellationToken, request);
    }

    /// <summary>The result of a request, or else of the one on screen; an empty text if nobody requested the popup.</summary>
    public async Task<string> WaitPopupAsync(CancellationToken _cancellationToken = default, PopupSettings? _overridePopupSettings = null)
    {
        if ((_overridePopupSettings ?? visiblePopupSettings).PopupCompletionSource is not { } source) return "";
        using var registration = _cancellationToken.Register(() => source.Cancel(_cancellationToken));
        return await source.Task;
    }

    public void UI_ClosePopup_Confirm() => UIPanelService.Hide(PanelId, PopupResult_Confirm);

    public void UI_ClosePopup_Cancel() => UIPanelService.Hide(PanelId, PopupResult_Cancel);

    public void UI_ClosePopup_Custom(string _result) => UIPanelService.Hide(PanelId, _result);

    /// <summary>Applies the oldest queued request to the panel. If the panel didn't open, the request ends with "Cancel".</summary>
    internal void ApplyQueuedPopupSettings()
    {
        if (!QueuedPopupSettings.TryDequeue(out var request)) return;

        // The popup was already open: its previous caller can't get any other result now.
        visiblePopupSettings.PopupCompletionSource?.Keep(PopupResult_Cancel);
        visiblePopupSettings = request;
        if (IsPanelClosed || CurrentState == PanelTurningOffState)
        {
            // The panel is locked, or closed itself immediately: nobody could answer it, and all later popups would have to wait.
            request.PopupCompletionSource?.Keep(PopupResult_Cancel);
            request.PopupCompletionSource = null;
            return;
        }
        ApplyPopupSettings(request);
        request.OnShown?.Invoke(this);
    }

    /// <summary>Cancels the queued requests.</summary>
    /// <param name="_clearLastEntry">If false, keeps the newest.</param>
    internal void ClearPopupQueue(bool _clearLastEntry)
    {
        int kept = _clearLastEntry ? 0 : 1;
        while (QueuedPopupSettings.Count > kept) QueuedPopupSettings.Dequeue().PopupCompletionSource?.Cancel();
    }

    // What follows when this panel is hidden, and hiding it automatically.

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

    /// <summary>Hides the panel when the wait is over, unless it has been deactivated by then.</summary>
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

    // Polls the condition instead of yielding it, so that a failed task ends the coroutine.
    IEnumerator HideAfter(Func<bool> _keepsWaiting)
    {
        while (_keepsWaiting()) yield return null;
        UIPanelService.Hide(PanelId);
    }
}
