using Larkspur.Localisation;

namespace Veyra.Core;

/// <summary>Begins a call of the server that is built step by step.</summary>
public static class SafeServerCall
{
    public static SafeServerCall<T> Create<T>(Func<Task<T>> serverCallTask) => new(serverCallTask);

    /// <summary>A call without a value: the result that comes of it says nothing, only whether it was successful.</summary>
    public static SafeServerCall<AsyncCall.AsyncResult> Create(Func<Task> serverCallTask) => new(async () =>
    {
        await serverCallTask();
        return default;
    });
}

/// <summary>
/// A call of the server with what shall happen around it. Each step changes one thing and gives the same builder back; the
/// last word counts. It holds nothing of a running call and may be executed again.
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

    /// <summary>Whether every failure is worth another try.</summary>
    public bool CatchAllErrors { get; private set; }

    public Func<Task<bool>>? CheckCallStillRequired { get; private set; }

    public SafeServerCall<T> WithLoadingScreen(AsyncCall.LoadingScreenType loadingScreenType)
    {
        LoadingScreenType = loadingScreenType;
        return this;
    }

    public SafeServerCall<T> WithNoLoadingScreen() => WithLoadingScreen(AsyncCall.LoadingScreenType.None);

    /// <summary>What the question whether to try again says.</summary>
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
    /// Asked before each new try: the server may have done its part although its answer got lost. False ends the call as a
    /// success without a value.
    /// </summary>
    public SafeServerCall<T> OnFailureCheckStillRequired(Func<Task<bool>> checkStillRequiredCallback)
    {
        CheckCallStillRequired = checkStillRequiredCallback;
        return this;
    }

    /// <summary>Makes the call. It ends in a success, or raises the failure that stayed.</summary>
    public Task<AsyncCall.AsyncResult<T>> Execute() => AsyncCall.TryAllowRetry(this);
}
