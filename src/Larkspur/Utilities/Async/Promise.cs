using System.Diagnostics.CodeAnalysis;
using System.Runtime.ExceptionServices;
using Engine;

namespace Larkspur.Utilities;

/// <summary>
/// The base of all promises. A promise completes at most once. Handlers run in the order added, inside the call that completes it,
/// or immediately if it is already complete. While they run, <see cref="Completed"/> is still false: check <see cref="HadError"/>
/// instead.
/// </summary>
public abstract class Promise : FrameCondition, IAsyncOperation
{
    Action? onComplete, onSuccess;
    Action<string>? onError;

    private protected Promise(Action? onComplete, Action? onSuccess, Action<string>? onError)
    {
        this.onComplete = onComplete;
        this.onSuccess = onSuccess;
        this.onError = onError;
    }

    public bool Completed { get; private set; }
    public bool HadError { get; private set; }
    public string? Error { get; private set; }
    public Exception? Exception { get; private set; }
    public bool Canceled { get; private set; }

    public override bool KeepsWaiting => !Completed;

    public event Action? OnComplete
    {
        add { if (Completed) value?.Invoke(); else onComplete += value; }
        remove => onComplete -= value;
    }

    public event Action? OnSuccess
    {
        add { if (!Completed) onSuccess += value; else if (!HadError) value?.Invoke(); }
        remove => onSuccess -= value;
    }

    public event Action<string>? OnError
    {
        add { if (!Completed) onError += value; else if (HadError) value?.Invoke(Error!); }
        remove => onError -= value;
    }

    /// <summary>Marks the promise as cancelled. It can still be completed.</summary>
    public void Cancel()
    {
        if (Completed) return;
        TellCancelled();
        Canceled = true;
    }

    private protected void Succeed()
    {
        onComplete?.Invoke();
        onSuccess?.Invoke();
        TellSuccess();
        Completed = true;
    }

    private protected void Fail(string error)
    {
        HadError = true;
        Error = error;
        onComplete?.Invoke();
        onError?.Invoke(error);
        if (Exception is null) TellFailure(new InvalidOperationException(error));
        Completed = true;
    }

    /// <summary>Fails the promise, then throws the exception with its original stack trace.</summary>
    [DoesNotReturn]
    private protected void Fail(Exception exception)
    {
        Exception = exception;
        TellFailure(exception);
        Fail(exception.ToString());
        ExceptionDispatchInfo.Throw(exception);
    }

    /// <summary>Runs last before the promise counts as complete, for callers that wait for it without a handler.</summary>
    private protected virtual void TellSuccess() { }

    /// <inheritdoc cref="TellSuccess"/>
    private protected virtual void TellFailure(Exception failure) { }

    private protected virtual void TellCancelled() { }
}
