using System.Runtime.ExceptionServices;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;

namespace Veyra.Core;

/// <summary>
/// The one road to work that may fail: calls of the server, saves, downloads. A loading sign shows while it runs, what can be
/// tried again is, and the player hears of what can't be mended.
/// </summary>
/// <remarks>Work that is running already goes through Try; work that can be started anew, through TryAllowRetry.</remarks>
public static partial class AsyncCall
{
    /// <summary>One popup about a failure at a time.</summary>
    static MainThreadLock retryPopupLock = new();

    [ProgramLoad]
    static void Init()
    {
        retryPopupLock = new();
        LoadScreenCount.Clear();
    }

    /// <summary>Awaits work that is running. A failure is told to the player and then raised, unless the caller wants neither.</summary>
    public static async Task<AsyncResult<T>> Try<T>(Task<T> _task, bool _showErrorPopupOnFail = true, LoadingScreenType _loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool _rethrowException = true)
    {
        var panels = Service.Get<UIPanelService>();
        if (await WaitBehindLoadingScreen(_task, _loadingScreenType) is not { } failure) return new(await _task);
        EngineLog.Error($"ERROR POPUP - {failure}");
        if (_showErrorPopupOnFail) await ShowErrorPopup(panels, UIPopupIds.PopupDefault, failure.Message, _clearQueue: true);
        if (_rethrowException) ExceptionDispatchInfo.Throw(failure);
        return new(failure);
    }

    /// <inheritdoc cref="Try{T}"/>
    public static async Task<AsyncResult> Try(Task _task, bool _showErrorPopupOnFail = true, LoadingScreenType _loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool _rethrowException = true)
    {
        var panels = Service.Get<UIPanelService>();
        if (await WaitBehindLoadingScreen(_task, _loadingScreenType) is not { } failure) return new(true);
        EngineLog.Error($"ERROR POPUP - {failure}");
        string message = failure is AggregateException { InnerExceptions: { Count: > 0 } all } ? string.Join('\n', all.Select(one => one.Message)) : failure.Message;
        if (_showErrorPopupOnFail) await ShowErrorPopup(panels, UIPopupIds.PopupError, message, _clearQueue: false);
        if (_rethrowException) ExceptionDispatchInfo.Throw(failure);
        return new(failure);
    }

    /// <summary>Lets work go on that nobody waits for. Its failure goes to the log.</summary>
    public static void IgnoreAsyncCall(Task _task, bool _logExceptionAsWarning = false)
    {
        LogFailure().Forget();

        async Task LogFailure()
        {
            try { await _task; }
            catch (Exception error)
            {
                string line = $"IGNORE ASYNC CALL - {error}";
                if (_logExceptionAsWarning) EngineLog.Warning(line);
                else EngineLog.Error(line);
            }
        }
    }

    /// <returns>What it failed with; null when it succeeded.</returns>
    static async Task<Exception?> WaitBehindLoadingScreen(Task _task, LoadingScreenType _loadingScreenType)
    {
        ShowLoadingScreen(_loadingScreenType);
        try
        {
            await _task;
            return null;
        }
        // Of several failures, awaiting raises only the first.
        catch (Exception raised) { return _task.Exception is { InnerExceptions.Count: > 1 } all ? all : raised; }
        finally { HideLoadingScreen(_loadingScreenType); }
    }

    static async Task ShowErrorPopup(UIPanelService _panels, PanelID _popupId, string _message, bool _clearQueue)
    {
        using var hold = await retryPopupLock.Lock("AsyncCall.Try failed, showing error popup");
        await _panels.GetPopup(_popupId).SetTitle(FailureTexts.ErrorTitle).SetBodyText(FailureTexts.ErrorBody, [new LocSubstring(_message)]).ShowPopupAsync(_clearQueue);
    }
}
