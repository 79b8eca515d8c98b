using System.Runtime.ExceptionServices;
using System.Text.RegularExpressions;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Larkspur.Utilities;
using Veyra.Utilities;

namespace Veyra.Core;

/// <summary>
/// The one road to work that may fail: calls of the server, saves, downloads. A loading sign shows while it runs, what can be
/// tried again is, and the player hears of what can't be mended.
/// </summary>
/// <remarks>Work that is running already goes through Try; work that can be started anew, through TryAllowRetry.</remarks>
public static class AsyncCall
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
    public static async Task<AsyncResult<T>> Try<T>(Task<T> _task, bool _showErrorPopupOnFail = true,
        LoadingScreenType _loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool _rethrowException = true)
    {
        var panels = Service.Get<UIPanelService>();
        if (await WaitBehindLoadingScreen(_task, _loadingScreenType) is not { } failure) return new(await _task);
        EngineLog.Error($"ERROR POPUP - {failure}");
        if (_showErrorPopupOnFail) await ShowErrorPopup(panels, UIPopupIds.PopupDefault, failure.Message, _clearQueue: true);
        if (_rethrowException) ExceptionDispatchInfo.Throw(failure);
        return new(failure);
    }

    /// <inheritdoc cref="Try{T}"/>
    public static async Task<AsyncResult> Try(Task _task, bool _showErrorPopupOnFail = true,
        LoadingScreenType _loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool _rethrowException = true)
    {
        var panels = Service.Get<UIPanelService>();
        if (await WaitBehindLoadingScreen(_task, _loadingScreenType) is not { } failure) return new(true);
        EngineLog.Error($"ERROR POPUP - {failure}");
        string message = failure is AggregateException { InnerExceptions: { Count: > 0 } all }
            ? string.Join('\n', all.Select(one => one.Message))
            : failure.Message;
        if (_showErrorPopupOnFail) await ShowErrorPopup(panels, UIPopupIds.PopupError, message, _clearQueue: false);
        if (_rethrowException) ExceptionDispatchInfo.Throw(failure);
        return new(failure);
    }

    /// <summary>Awaits work that is running. Its failure is told in these words, and the technical ones go to the log alone.</summary>
    public static async Task<bool> TryOrSay(Task _task, LocID _failure)
    {
        if ((await Try(_task, _showErrorPopupOnFail: false, _rethrowException: false)).Successful) return true;
        await Tell(_failure);
        return false;
    }

    /// <summary>Tells the player of a failure, on top of whatever is open.</summary>
    public static Task Tell(LocStruct _failure) =>
        ShowErrorPopup(Service.Get<UIPanelService>(), UIPopupIds.PopupError, _failure, _clearQueue: false);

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

    static Task ShowErrorPopup(UIPanelService _panels, PanelID _popupId, string _message, bool _clearQueue) =>
        ShowErrorPopup(_panels, _popupId, new LocStruct(new LocID(FailureTexts.ErrorBody), [new LocSubstring(_message)]), _clearQueue);

    static async Task ShowErrorPopup(UIPanelService _panels, PanelID _popupId, LocStruct _body, bool _clearQueue)
    {
        using var hold = await retryPopupLock.Lock("AsyncCall.Try failed, showing error popup");
        var popup = _panels.GetPopup(_popupId).SetTitle(FailureTexts.ErrorTitle).SetBodyText(_body);

        // Never behind a popup that is open: that one may be waiting for this very call.
        await (_clearQueue ? popup.ShowPopupAsync(_clearQueue: true) : popup.ShowPopupOnTopAsync());
    }

    // Calls that overlap share one loading sign: it goes when the last of them has ended.

    static readonly Dictionary<LoadingScreenType, int> LoadScreenCount = [];

    /// <summary>Shows the sign for as long as it isn't hidden as often as shown.</summary>
    public static void ShowLoadingScreen(LoadingScreenType _loadingScreenType)
    {
        if (Service.TryGet<UIPanelService>().OrNull() is not { } panels) return;
        LoadScreenCount[_loadingScreenType] = LoadScreenCount.GetValueOrDefault(_loadingScreenType) + 1;
        if (PanelOf(_loadingScreenType) is { } id) panels.Show(id);
    }

    public static void HideLoadingScreen(LoadingScreenType _loadingScreenType)
    {
        if (Service.TryGet<UIPanelService>().OrNull() is not { } panels) return;
        int left = LoadScreenCount[_loadingScreenType] = Math.Max(0, LoadScreenCount.GetValueOrDefault(_loadingScreenType) - 1);
        if (left == 0 && PanelOf(_loadingScreenType) is { } id) panels.Hide(id);
    }

    static PanelID? PanelOf(LoadingScreenType _loadingScreenType) => _loadingScreenType switch
    {
        LoadingScreenType.LoadingScreen => UIPanelIds.Loading,
        LoadingScreenType.UnobtrusiveLoadingIcon => UIPanelIds.UnobtrusiveLoadingIcon,
        _ => default(PanelID?),
    };

    // The first failure is tried again in silence. Before each further try the player is asked.

    static readonly TimeSpan retryDelay = TimeSpan.FromMilliseconds(200);

    /// <summary>Failures that may pass by themselves.</summary>
    static readonly Regex[] AllowRetryOnErrorRegex = Array.ConvertAll(
    [
        "test error",
        ".*400.+ServiceUnavailable",
        "Unable to load asset bundle from",
        "Received no data in response",
        ".*504.+GatewayTimeout",
        "Failed to upload Backend entity file",
        "A task was canceled",
        "DownstreamServiceUnavailable",
        "DataUpdateRateExceeded",
        "EntityFileOperationPending",
        "InternalServerError",
        "The script called a Backend API, which returned an error",
        "Failed to download file",
        "EntityProfileVersionMismatch",
        "APIClientRequestRateLimitExceeded",
        "403 Forbidden",
        @"can't be (fetched from|reached: )",       // how the content catalogue reports a server that is out of reach
    ], static pattern => new Regex(pattern, RegexOptions.IgnoreCase));

    /// <summary>
    /// Starts work, and starts it anew while it fails in a way that may pass. A failure that stays is raised, unless the caller wants it as
    /// a result.
    /// </summary>
    /// <param name="_errorTitle">The title of the question whether to try again.</param>
    /// <param name="_allowCancel">Lets the player give up.</param>
    /// <param name="_catchAllErrors">Tries again whatever the failure is.</param>
    public static async Task<AsyncResult<T>> TryAllowRetry<T>(Func<Task<T>> _saveTask, LocID _errorTitle, LocID _errorMessage,
        LoadingScreenType _loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool _allowCancel = false,
        bool _rethrowException = true, bool _catchAllErrors = false)
    {
        ShowLoadingScreen(_loadingScreenType);
        var policy = GetRetryPolicy<T>(_loadingScreenType, _errorTitle, _errorMessage, _allowCancel, _catchAllErrors, null);
        return await Finish(policy.Call(_saveTask), _rethrowException);
    }

    /// <inheritdoc cref="TryAllowRetry{T}(Func{Task{T}}, LocID, LocID, LoadingScreenType, bool, bool, bool)"/>
    public static Task<AsyncResult> TryAllowRetry(Func<Task> _saveTask, LocID _errorTitle, LocID _errorMessage,
        LoadingScreenType _loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool _allowCancel = false,
        bool _rethrowException = true, bool _catchAllErrors = false) =>
        TryAllowRetry([_saveTask], _errorTitle, _errorMessage, _loadingScreenType, _allowCancel, _rethrowException, _catchAllErrors);

    /// <summary>
    /// Runs several pieces of work side by side, each with tries of its own. It ends when all have succeeded, or with the first failure
    /// that stays.
    /// </summary>
    /// <inheritdoc cref="TryAllowRetry{T}(Func{Task{T}}, LocID, LocID, LoadingScreenType, bool, bool, bool)"/>
    public static async Task<AsyncResult> TryAllowRetry(IEnumerable<Func<Task>> _saveTasks, LocID _errorTitle, LocID _errorMessage,
        LoadingScreenType _loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool _allowCancel = false,
        bool _rethrowException = true, bool _catchAllErrors = false)
    {
        ShowLoadingScreen(_loadingScreenType);
        var policy = GetRetryPolicy<AsyncResult>(_loadingScreenType, _errorTitle, _errorMessage, _allowCancel, _catchAllErrors, null);
        var all = await Finish(AllOrFirstFailure([.. _saveTasks.Select(start => policy.Call(start))]), _rethrowException);
        return all.Successful ? new(true) : new(all.Error!);
    }

    /// <inheritdoc cref="SafeServerCall{T}.Execute"/>
    internal static async Task<AsyncResult<T>> TryAllowRetry<T>(SafeServerCall<T> _safeServerCall)
    {
        ShowLoadingScreen(_safeServerCall.LoadingScreenType);
        var policy = GetRetryPolicy<T>(_safeServerCall.LoadingScreenType, _safeServerCall.ErrorTitle, _safeServerCall.ErrorMessage,
            _safeServerCall.AllowCancelRetry, _safeServerCall.CatchAllErrors, _safeServerCall.CheckCallStillRequired);
        return await Finish(policy.Call(_safeServerCall.ServerCallTask), _rethrowException: true);
    }

    /// <summary>Saves what the player has reached; the texts say that saving failed.</summary>
    /// <inheritdoc cref="TryAllowRetry{T}(Func{Task{T}}, LocID, LocID, LoadingScreenType, bool, bool, bool)"/>
    public static Task<AsyncResult> TrySaveProgress(Func<Task> _saveTask,
        LoadingScreenType _loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool _allowCancel = false,
        bool _rethrowException = true) =>
        TrySaveProgress([_saveTask], _loadingScreenType, _allowCancel, _rethrowException);

    /// <inheritdoc cref="TrySaveProgress(Func{Task}, LoadingScreenType, bool, bool)"/>
    public static Task<AsyncResult> TrySaveProgress(IEnumerable<Func<Task>> _saveTasks,
        LoadingScreenType _loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool _allowCancel = false,
        bool _rethrowException = true) =>
        TryAllowRetry(_saveTasks, FailureTexts.ServerSilent, FailureTexts.SaveFailed, _loadingScreenType, _allowCancel, _rethrowException);

    static async Task<AsyncResult<T>> Finish<T>(Task<T> _run, bool _rethrowException)
    {
        try { return new(await _run); }
        catch (Exception error)
        {
            EngineLog.Error($"RETRY POPUP - Failed to connect: {error}");
            if (_rethrowException) throw;
            return new(error);
        }
    }

    static async Task<AsyncResult> AllOrFirstFailure(List<Task> _runs)
    {
        while (_runs.Count > 0)
        {
            var ended = await Task.WhenAny(_runs);
            _runs.Remove(ended);
            if (!ended.IsCompletedSuccessfully) _runs.ForEach(static run => run.Forget());
            await ended;
        }
        return new(true);
    }

    static RetryPolicy<T> GetRetryPolicy<T>(LoadingScreenType _loadingScreenType, LocID _errorTitle, LocID _errorMessage, bool _allowCancel,
        bool _catchAllErrors, Func<Task<bool>>? _checkCallStillRequired)
    {
        var policy = new RetryPolicy<T>()
            .RetryOnErrorRegexMatch(AllowRetryOnErrorRegex)
            .WithRetryDelay(retryDelay)
            .AfterAttempt(() => HideLoadingScreen(_loadingScreenType))
            .BeforeRetry(BeforeRetry);
        return _catchAllErrors ? policy.HandleAllExceptions() : policy;

        async Task<RetryOperation> BeforeRetry(int _currentRetryCount, Exception? _previousEx)
        {
            if (_checkCallStillRequired != null && !await _checkCallStillRequired()) return RetryOperation.DontRetryCallSuccessful;
            if (_currentRetryCount < 1)
            {
                EngineLog.Warning($"AUTO-Retry first attempt after failure: {_previousEx}");
                return RetryOperation.Retry;
            }
            var (title, message) = FailureTexts.IsDiskFault(_previousEx)
                ? (FailureTexts.DiskFaultTitle, FailureTexts.DiskFaultBody)
                : (_errorTitle, _errorMessage);
            return await ShowRetryPopup(title, message, _allowCancel)
                ? RetryOperation.Retry
                : RetryOperation.DontRetryThrowException;
        }
    }

    /// <summary>Asks the player whether to try again. While another popup speaks of a failure, its answer counts for all.</summary>
    static async Task<bool> ShowRetryPopup(LocID _errorTitle, LocID _errorMessage, bool _allowCancel)
    {
        if (retryPopupLock.LockActive)
        {
            await Wait.While(static () => retryPopupLock.LockActive);
            return true;
        }
        var panels = Service.Get<UIPanelService>();
        using var hold = await retryPopupLock.Lock("Retry Failure, show retry popup");
        var popup = panels.GetPopup(UIPopupIds.PopupErrorRetry).SetTitle(_errorTitle).SetBodyText(_errorMessage);
        ((IErrorRetryPopup)popup).ToggleCancelAvailable(_allowCancel);
        if (_allowCancel) return await popup.ShowPopupAsync(_clearQueue: true) != UIPanel.PopupResult_Cancel;
        popup.ShowPopup(_clearQueue: true);
        await panels.WaitPanelDisabled(UIPopupIds.PopupErrorRetry);
        return true;
    }

    /// <summary>How work without a value ended.</summary>
    public readonly struct AsyncResult
    {
        public readonly bool Successful;

        /// <summary>What it failed with; null when it succeeded.</summary>
        public readonly Exception? Error;

        /// <summary>A success, whatever is given.</summary>
        public AsyncResult(bool _) => Successful = true;

        public AsyncResult(Exception _error) => Error = _error;
    }

    /// <summary>How work ended, and what came of it.</summary>
    public readonly struct AsyncResult<T>
    {
        /// <summary>A default value when the work failed.</summary>
        public readonly T Result;

        public readonly bool Successful;

        /// <summary>What it failed with; null when it succeeded.</summary>
        public readonly Exception? Error;

        public AsyncResult(T _result) => (Result, Successful) = (_result, true);

        public AsyncResult(Exception _error) => (Result, Error) = (default!, _error);
    }

    /// <summary>What shows that a call is under way.</summary>
    public enum LoadingScreenType
    {
        LoadingScreen = 0,

        /// <summary>A small sign that leaves the screen usable.</summary>
        UnobtrusiveLoadingIcon = 1,

        None = 2,
    }
}

/// <summary>Asks whether to try again.</summary>
public interface IErrorRetryPopup
{
    /// <summary>Decides whether the player may also give up.</summary>
    IErrorRetryPopup ToggleCancelAvailable(bool _cancelAvailable);
}
