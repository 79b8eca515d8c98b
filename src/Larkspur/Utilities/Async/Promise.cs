using System.Diagnostics.CodeAnalysis;
using System.Runtime.ExceptionServices;
using Engine;

namespace Larkspur.Utilities;

/// <summary>
/// What all promises have in common. A promise finishes at most once; handlers run in the order added, inside the call that
/// finishes it, or at once when it has already finished. While they run, <see cref="Completed"/> is still false: ask
/// <see cref="HadError"/> there.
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

    /// <summary>Marks the promise, which can still be finished.</summary>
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

    /// <summary>Fails the promise and then throws the exception on, with the trace of where it was first raised.</summary>
    [DoesNotReturn]
    private protected void Fail(Exception exception)
    {
        Exception = exception;
        TellFailure(exception);
        Fail(exception.ToString());
        ExceptionDispatchInfo.Throw(exception);
    }

    /// <summary>The last step before the promise counts as finished, for whoever waits in another way than by a handler.</summary>
    private protected virtual void TellSuccess() { }

    /// <inheritdoc cref="TellSuccess"/>
    private protected virtual void TellFailure(Exception failure) { }

    private protected virtual void TellCancelled() { }
}
