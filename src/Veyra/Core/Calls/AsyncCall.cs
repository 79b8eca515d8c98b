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

    /// <summary>Awaits work that is running. Its failure is told in these words, and the technical ones go to the log alone.</summary>
    public static async Task<bool> TryOrSay(Task task, LocID failure)
    {
        if ((await Try(task, showErrorPopupOnFail: false, rethrowException: false)).Successful) return true;
        await Tell(failure);
        return false;
    }

    /// <summary>Tells the player of a failure, on top of whatever is open.</summary>
    public static Task Tell(LocStruct failure) =>
        ShowErrorPopup(Service.Get<UIPanelService>(), UIPopupIds.PopupError, failure, clearQueue: false);

    /// <summary>Lets work go on that nobody waits for. Its failure goes to the log.</summary>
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

    /// <returns>What it failed with; null when it succeeded.</returns>
    static async Task<Exception?> WaitBehindLoadingScreen(Task task, LoadingScreenType loadingScreenType)
    {
        ShowLoadingScreen(loadingScreenType);
        try
        {
            await task;
            return null;
        }
        // Of several failures, awaiting raises only the first.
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

    // Calls that overlap share one loading sign: it goes when the last of them has ended.

    static readonly Dictionary<LoadingScreenType, int> LoadScreenCount = [];

    /// <summary>Shows the sign for as long as it isn't hidden as often as shown.</summary>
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
    /// <param name="errorTitle">The title of the question whether to try again.</param>
    /// <param name="allowCancel">Lets the player give up.</param>
    /// <param name="catchAllErrors">Tries again whatever the failure is.</param>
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
    /// Runs several pieces of work side by side, each with tries of its own. It ends when all have succeeded, or with the first failure
    /// that stays.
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

    /// <summary>Saves what the player has reached; the texts say that nothing reached the server.</summary>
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

    /// <summary>Asks the player whether to try again. While another popup speaks of a failure, its answer counts for all.</summary>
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

    /// <summary>How work without a value ended.</summary>
    public readonly struct AsyncResult
    {
        public readonly bool Successful;

        /// <summary>What it failed with; null when it succeeded.</summary>
        public readonly Exception? Error;

        /// <summary>A success, whatever is given.</summary>
        public AsyncResult(bool _) => Successful = true;

        public AsyncResult(Exception error) => Error = error;
    }

    /// <summary>How work ended, and what came of it.</summary>
    public readonly struct AsyncResult<T>
    {
        /// <summary>A default value when the work failed.</summary>
        public readonly T Result;

        public readonly bool Successful;

        /// <summary>What it failed with; null when it succeeded.</summary>
        public readonly Exception? Error;

        public AsyncResult(T result) => (Result, Successful) = (result, true);

        public AsyncResult(Exception error) => (Result, Error) = (default!, error);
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
    IErrorRetryPopup ToggleCancelAvailable(bool cancelAvailable);
}
