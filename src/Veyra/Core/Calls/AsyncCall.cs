using System.Runtime.ExceptionServices;
using System.Text.RegularExpressions;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Larkspur.Utilities;
using Veyra.Utilities;

namespace Veyra.Core;

/// <summary>
/// Runs operations that may fail: server calls, saves, downloads. Shows a loading indicator meanwhile, retries where possible,
/// and tells the player about permanent failures.
/// </summary>
/// <remarks>Use Try for an operation that is already running, and TryAllowRetry for one that can be restarted.</remarks>
public static class AsyncCall
{
    /// <summary>Allows only one error popup at a time.</summary>
    static MainThreadLock retryPopupLock = new();

    [ProgramLoad]
    static void Init()
    {
        retryPopupLock = new();
        LoadScreenCount.Clear();
    }

    /// <summary>Awaits a running operation. A failure is shown to the player and then thrown, unless the caller turns that off.</summary>
    public static async Task<AsyncResult<T>> Try<T>(Task<T> task, bool showErrorPopupOnFail = true,
        LoadingScreenType loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool rethrowException = true)
    {
        var panels = Service.Get<UIPanelService>();
        if (await WaitBehindLoadingScreen(task, loadingScreenType) is not { } failure) return new(await task);
        EngineLog.Error($"ERROR POPUP - {failure}");
        if (showErrorPopupOnFail) await ShowErrorPopup(panels, UIPopupIds.PopupDefault, failure.Message, clearQueue: true);
        if (rethrowException) ExceptionDispatchInfo.Throw(failure);
        return new(failure);
    }

    /// <inheritdoc cref="Try{T}"/>
    public static async Task<AsyncResult> Try(Task task, bool showErrorPopupOnFail = true,
        LoadingScreenType loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool rethrowException = true)
    {
        var panels = Service.Get<UIPanelService>();
        if (await WaitBehindLoadingScreen(task, loadingScreenType) is not { } failure) return new(true);
        EngineLog.Error($"ERROR POPUP - {failure}");
        string message = failure is AggregateException { InnerExceptions: { Count: > 0 } all }
            ? string.Join('\n', all.Select(one => one.Message))
            : failure.Message;
        if (showErrorPopupOnFail) await ShowErrorPopup(panels, UIPopupIds.PopupError, message, clearQueue: false);
        if (rethrowException) ExceptionDispatchInfo.Throw(failure);
        return new(failure);
    }

    /// <summary>Awaits a running operation. If it fails, the player sees the given text; the details are only logged.</summary>
    public static async Task<bool> TryOrSay(Task task, LocID failure)
    {
        if ((await Try(task, showErrorPopupOnFail: false, rethrowException: false)).Successful) return true;
        await Tell(failure);
        return false;
    }

    /// <summary>Tells the player about a failure, on top of whatever is open.</summary>
    public static Task Tell(LocStruct failure) =>
        ShowErrorPopup(Service.Get<UIPanelService>(), UIPopupIds.PopupError, failure, clearQueue: false);

    /// <summary>Lets an operation continue without waiting for it. A failure is logged.</summary>
    public static void IgnoreAsyncCall(Task task, bool logExceptionAsWarning = false)
    {
        LogFailure().Forget();

        async Task LogFailure()
        {
            try { await task; }
            catch (Exception error)
            {
                string line = $"IGNORE ASYNC CALL - {error}";
                if (logExceptionAsWarning) EngineLog.Warning(line);
                else EngineLog.Error(line);
            }
        }
    }

    /// <returns>The error; null if it succeeded.</returns>
    static async Task<Exception?> WaitBehindLoadingScreen(Task task, LoadingScreenType loadingScreenType)
    {
        ShowLoadingScreen(loadingScreenType);
        try
        {
            await task;
            return null;
        }
        // Awaiting throws only the first of several errors.
        catch (Exception raised) { return task.Exception is { InnerExceptions.Count: > 1 } all ? all : raised; }
        finally { HideLoadingScreen(loadingScreenType); }
    }

    static Task ShowErrorPopup(UIPanelService panels, PanelID popupId, string message, bool clearQueue) =>
        ShowErrorPopup(panels, popupId, new LocStruct(new LocID(FailureTexts.ErrorBody), [new LocSubstring(message)]), clearQueue);

    static async Task ShowErrorPopup(UIPanelService panels, PanelID popupId, LocStruct body, bool clearQueue)
    {
        using var hold = await retryPopupLock.Lock("AsyncCall.Try failed, showing error popup");
        var popup = panels.GetPopup(popupId).SetTitle(FailureTexts.ErrorTitle).SetBodyText(body);

        // Never behind a popup that is open: that one may be waiting for this very call.
        await (clearQueue ? popup.ShowPopupAsync(_clearQueue: true) : popup.ShowPopupOnTopAsync());
    }

    // Overlapping calls share one loading indicator, which disappears when the last of them has ended.

    static readonly Dictionary<LoadingScreenType, int> LoadScreenCount = [];

    /// <summary>Shows the indicator until it has been hidden as many times as shown.</summary>
    public static void ShowLoadingScreen(LoadingScreenType loadingScreenType)
    {
        if (Service.TryGet<UIPanelService>().OrNull() is not { } panels) return;
        LoadScreenCount[loadingScreenType] = LoadScreenCount.GetValueOrDefault(loadingScreenType) + 1;
        if (PanelOf(loadingScreenType) is { } id) panels.Show(id);
    }

    public static void HideLoadingScreen(LoadingScreenType loadingScreenType)
    {
        if (Service.TryGet<UIPanelService>().OrNull() is not { } panels) return;
        int left = LoadScreenCount[loadingScreenType] = Math.Max(0, LoadScreenCount.GetValueOrDefault(loadingScreenType) - 1);
        if (left == 0 && PanelOf(loadingScreenType) is { } id) panels.Hide(id);
    }

    static PanelID? PanelOf(LoadingScreenType loadingScreenType) => loadingScreenType switch
    {
        LoadingScreenType.LoadingScreen => UIPanelIds.Loading,
        LoadingScreenType.UnobtrusiveLoadingIcon => UIPanelIds.UnobtrusiveLoadingIcon,
        _ => default(PanelID?),
    };

    // The first retry is silent. Before each further one, the player is asked.

    static readonly TimeSpan retryDelay = TimeSpan.FromMilliseconds(200);

    /// <summary>Errors that may be temporary.</summary>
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
        @"can't be (fetched from|reached: )",       // how the content catalogue reports an unreachable server
    ], static pattern => new Regex(pattern, RegexOptions.IgnoreCase));

    /// <summary>
    /// Runs an operation, and retries it while the errors may be temporary. A permanent error is thrown, unless the caller wants
    /// it as a result.
    /// </summary>
    /// <param name="errorTitle">The title of the popup that asks whether to retry.</param>
    /// <param name="allowCancel">Lets the player give up.</param>
    /// <param name="catchAllErrors">Retries after any error.</param>
    public static async Task<AsyncResult<T>> TryAllowRetry<T>(Func<Task<T>> saveTask, LocID errorTitle, LocID errorMessage,
        LoadingScreenType loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool allowCancel = false,
        bool rethrowException = true, bool catchAllErrors = false)
    {
        ShowLoadingScreen(loadingScreenType);
        var policy = GetRetryPolicy<T>(loadingScreenType, errorTitle, errorMessage, allowCancel, catchAllErrors, null);
        return await Finish(policy.Call(saveTask), rethrowException);
    }

    /// <inheritdoc cref="TryAllowRetry{T}(Func{Task{T}}, LocID, LocID, LoadingScreenType, bool, bool, bool)"/>
    public static Task<AsyncResult> TryAllowRetry(Func<Task> saveTask, LocID errorTitle, LocID errorMessage,
        LoadingScreenType loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool allowCancel = false,
        bool rethrowException = true, bool catchAllErrors = false) =>
        TryAllowRetry([saveTask], errorTitle, errorMessage, loadingScreenType, allowCancel, rethrowException, catchAllErrors);

    /// <summary>
    /// Runs several operations in parallel, each with its own retries. Completes when all have succeeded, or with the first
    /// permanent error.
    /// </summary>
    /// <inheritdoc cref="TryAllowRetry{T}(Func{Task{T}}, LocID, LocID, LoadingScreenType, bool, bool, bool)"/>
    public static async Task<AsyncResult> TryAllowRetry(IEnumerable<Func<Task>> saveTasks, LocID errorTitle, LocID errorMessage,
        LoadingScreenType loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool allowCancel = false,
        bool rethrowException = true, bool catchAllErrors = false)
    {
        ShowLoadingScreen(loadingScreenType);
        var policy = GetRetryPolicy<AsyncResult>(loadingScreenType, errorTitle, errorMessage, allowCancel, catchAllErrors, null);
        var all = await Finish(AllOrFirstFailure([.. saveTasks.Select(start => policy.Call(start))]), rethrowException);
        return all.Successful ? new(true) : new(all.Error!);
    }

    /// <inheritdoc cref="SafeServerCall{T}.Execute"/>
    internal static async Task<AsyncResult<T>> TryAllowRetry<T>(SafeServerCall<T> safeServerCall)
    {
        ShowLoadingScreen(safeServerCall.LoadingScreenType);
        var policy = GetRetryPolicy<T>(safeServerCall.LoadingScreenType, safeServerCall.ErrorTitle, safeServerCall.ErrorMessage,
            safeServerCall.AllowCancelRetry, safeServerCall.CatchAllErrors, safeServerCall.CheckCallStillRequired);
        return await Finish(policy.Call(safeServerCall.ServerCallTask), rethrowException: true);
    }

    /// <summary>Saves the player's progress. The popup says that nothing reached the server.</summary>
    /// <inheritdoc cref="TryAllowRetry{T}(Func{Task{T}}, LocID, LocID, LoadingScreenType, bool, bool, bool)"/>
    public static Task<AsyncResult> TrySaveProgress(Func<Task> saveTask,
        LoadingScreenType loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool allowCancel = false,
        bool rethrowException = true) =>
        TrySaveProgress([saveTask], loadingScreenType, allowCancel, rethrowException);

    /// <inheritdoc cref="TrySaveProgress(Func{Task}, LoadingScreenType, bool, bool)"/>
    public static Task<AsyncResult> TrySaveProgress(IEnumerable<Func<Task>> saveTasks,
        LoadingScreenType loadingScreenType = LoadingScreenType.UnobtrusiveLoadingIcon, bool allowCancel = false,
        bool rethrowException = true) =>
        TryAllowRetry(saveTasks, FailureTexts.ServerSilent, FailureTexts.NotReached, loadingScreenType, allowCancel, rethrowException);

    static async Task<AsyncResult<T>> Finish<T>(Task<T> run, bool rethrowException)
    {
        try { return new(await run); }
        catch (Exception error)
        {
            EngineLog.Error($"RETRY POPUP - Failed to connect: {error}");
            if (rethrowException) throw;
            return new(error);
        }
    }

    static async Task<AsyncResult> AllOrFirstFailure(List<Task> runs)
    {
        while (runs.Count > 0)
        {
            var ended = await Task.WhenAny(runs);
            runs.Remove(ended);
            if (!ended.IsCompletedSuccessfully) runs.ForEach(static run => run.Forget());
            await ended;
        }
        return new(true);
    }

    static RetryPolicy<T> GetRetryPolicy<T>(LoadingScreenType loadingScreenType, LocID errorTitle, LocID errorMessage, bool allowCancel,
        bool catchAllErrors, Func<Task<bool>>? checkCallStillRequired)
    {
        var policy = new RetryPolicy<T>()
            .RetryOnErrorRegexMatch(AllowRetryOnErrorRegex)
            .WithRetryDelay(retryDelay)
            .AfterAttempt(() => HideLoadingScreen(loadingScreenType))
            .BeforeRetry(BeforeRetry);
        return catchAllErrors ? policy.HandleAllExceptions() : policy;

        async Task<RetryOperation> BeforeRetry(int currentRetryCount, Exception? previousEx)
        {
            if (checkCallStillRequired != null && !await checkCallStillRequired()) return RetryOperation.DontRetryCallSuccessful;
            if (currentRetryCount < 1)
            {
                EngineLog.Warning($"AUTO-Retry first attempt after failure: {previousEx}");
                return RetryOperation.Retry;
            }
            var (title, message) = FailureTexts.IsDiskFault(previousEx)
                ? (FailureTexts.DiskFaultTitle, FailureTexts.DiskFaultBody)
                : (errorTitle, errorMessage);
            return await ShowRetryPopup(title, message, allowCancel)
                ? RetryOperation.Retry
                : RetryOperation.DontRetryThrowException;
        }
    }

    /// <summary>Asks the player whether to retry. If an error popup is already open, waits for it to close and then retries.</summary>
    static async Task<bool> ShowRetryPopup(LocID errorTitle, LocID errorMessage, bool allowCancel)
    {
        if (retryPopupLock.LockActive)
        {
            await Wait.While(static () => retryPopupLock.LockActive);
            return true;
        }
        var panels = Service.Get<UIPanelService>();
        using var hold = await retryPopupLock.Lock("Retry Failure, show retry popup");
        var popup = panels.GetPopup(UIPopupIds.PopupErrorRetry).SetTitle(errorTitle).SetBodyText(errorMessage);
        ((IErrorRetryPopup)popup).ToggleCancelAvailable(allowCancel);
        if (allowCancel) return await popup.ShowPopupAsync(_clearQueue: true) != UIPanel.PopupResult_Cancel;
        popup.ShowPopup(_clearQueue: true);
        await panels.WaitPanelDisabled(UIPopupIds.PopupErrorRetry);
        return true;
    }

    /// <summary>The outcome of an operation without a return value.</summary>
    public readonly struct AsyncResult
    {
        public readonly bool Successful;

        /// <summary>The error; null if it succeeded.</summary>
        public readonly Exception? Error;

        /// <summary>Always a success, whatever is passed.</summary>
        public AsyncResult(bool _) => Successful = true;

        public AsyncResult(Exception error) => Error = error;
    }

    /// <summary>The outcome of an operation, with its return value.</summary>
    public readonly struct AsyncResult<T>
    {
        /// <summary>The default value if the operation failed.</summary>
        public readonly T Result;

        public readonly bool Successful;

        /// <summary>The error; null if it succeeded.</summary>
        public readonly Exception? Error;

        public AsyncResult(T result) => (Result, Successful) = (result, true);

        public AsyncResult(Exception error) => (Result, Error) = (default!, error);
    }

    /// <summary>How to show that a call is in progress.</summary>
    public enum LoadingScreenType
    {
        LoadingScreen = 0,

        /// <summary>A small icon that leaves the screen usable.</summary>
        UnobtrusiveLoadingIcon = 1,

        None = 2,
    }
}

/// <summary>Asks whether to retry.</summary>
public interface IErrorRetryPopup
{
    /// <summary>Sets whether the player may also give up.</summary>
    IErrorRetryPopup ToggleCancelAvailable(bool cancelAvailable);
}
