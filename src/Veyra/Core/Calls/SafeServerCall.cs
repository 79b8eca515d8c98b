using Larkspur.Localisation;

namespace Veyra.Core;

/// <summary>Starts building a server call.</summary>
public static class SafeServerCall
{
    public static SafeServerCall<T> Create<T>(Func<Task<T>> serverCallTask) => new(serverCallTask);

    /// <summary>A call without a return value: its result only says whether it was successful.</summary>
    public static SafeServerCall<AsyncCall.AsyncResult> Create(Func<Task> serverCallTask) => new(async () =>
    {
        await serverCallTask();
        return default;
    });
}

/// <summary>
/// A builder for a server call and its error handling. Each method changes one setting and returns the same builder; the last one
/// wins. It keeps no state of a running call, and can be executed again.
/// </summary>
public sealed class SafeServerCall<T>
{
    /// <summary>Starts the call.</summary>
    public readonly Func<Task<T>> ServerCallTask;

    internal SafeServerCall(Func<Task<T>> serverCallTask) => ServerCallTask = serverCallTask;

    public LocID ErrorTitle { get; private set; } = FailureTexts.ServerSilent;
    public LocID ErrorMessage { get; private set; } = FailureTexts.ServerSilent;
    public AsyncCall.LoadingScreenType LoadingScreenType { get; private set; } = AsyncCall.LoadingScreenType.UnobtrusiveLoadingIcon;

    /// <summary>Whether the player may give up.</summary>
    public bool AllowCancelRetry { get; private set; }

    /// <summary>Whether to retry after any error.</summary>
    public bool CatchAllErrors { get; private set; }

    public Func<Task<bool>>? CheckCallStillRequired { get; private set; }

    public SafeServerCall<T> WithLoadingScreen(AsyncCall.LoadingScreenType loadingScreenType)
    {
        LoadingScreenType = loadingScreenType;
        return this;
    }

    public SafeServerCall<T> WithNoLoadingScreen() => WithLoadingScreen(AsyncCall.LoadingScreenType.None);

    /// <summary>Sets the texts of the popup that asks whether to retry.</summary>
    public SafeServerCall<T> WithErrorMessage(LocID errorTitle, LocID errorMessage)
    {
        (ErrorTitle, ErrorMessage) = (errorTitle, errorMessage);
        return this;
    }

    public SafeServerCall<T> WithInternetConnectionErrorMessage() =>
        WithErrorMessage(FailureTexts.NoConnectionTitle, FailureTexts.NoConnectionBody);

    public SafeServerCall<T> AllowCancel(bool allowCancel = true)
    {
        AllowCancelRetry = allowCancel;
        return this;
    }

    public SafeServerCall<T> AllowRetryForAllErrors(bool catchAllErrors = true)
    {
        CatchAllErrors = catchAllErrors;
        return this;
    }

    /// <summary>
    /// Called before each retry, as the server may have done its part although its response was lost. If it returns false, the
    /// call ends as a success without a value.
    /// </summary>
    public SafeServerCall<T> OnFailureCheckStillRequired(Func<Task<bool>> checkStillRequiredCallback)
    {
        CheckCallStillRequired = checkStillRequiredCallback;
        return this;
    }

    /// <summary>Makes the call. Returns a success, or throws the permanent error.</summary>
    public Task<AsyncCall.AsyncResult<T>> Execute() => AsyncCall.TryAllowRetry(this);
}
