using System.Runtime.ExceptionServices;
using Engine;

namespace Larkspur.Utilities;

/// <summary>
/// A promise without a result. Its producer finishes it at most once; handlers run in the order added, inside the call that
/// finishes it, or at once when it has already finished. While they run, <see cref="Completed"/> is still false.
/// </summary>
public sealed class AsyncOperation : FrameCondition, IAsyncOperation
{
    Action? onComplete, onSuccess;
    Action<string>? onError;

    public AsyncOperation() { }

    public AsyncOperation(Action? _onSuccess, Action<string>? _onError) : this(null, _onSuccess, _onError) { }

    public AsyncOperation(Action? _onComplete, Action? _onSuccess, Action<string>? _onError)
    {
        onComplete = _onComplete;
        onSuccess = _onSuccess;
        onError = _onError;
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

    public AsyncOperation Complete()
    {
        if (Completed) return this;
        onComplete?.Invoke();
        onSuccess?.Invoke();
        Completed = true;
        return this;
    }

    public AsyncOperation FailWithError(string _error)
    {
        if (Completed) return this;
        HadError = true;
        Error = _error;
        onComplete?.Invoke();
        onError?.Invoke(_error);
        Completed = true;
        return this;
    }

    /// <summary>Fails the promise and then throws the exception on to the caller.</summary>
    public AsyncOperation FailWithException(Exception _exception)
    {
        if (Completed) return this;
        Exception = _exception;
        FailWithError(_exception.ToString());
        ExceptionDispatchInfo.Throw(_exception);        // keeps where it was first raised
        return this;
    }

    /// <summary>Marks the promise; it can still be finished.</summary>
    public void Cancel()
    {
        if (!Completed) Canceled = true;
    }

    public static AsyncOperation CreateAlreadyCompleted() => new AsyncOperation().Complete();

    public static AsyncOperation CreateAlreadyFailed(string _error) => new AsyncOperation().FailWithError(_error);
}
