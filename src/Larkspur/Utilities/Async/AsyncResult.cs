using System.Runtime.ExceptionServices;
using Engine;

namespace Larkspur.Utilities;

/// <summary>
/// A promise with a result. Its producer finishes it at most once; handlers run in the order added, inside the call that
/// finishes it, or at once when it has already finished. While they run, <see cref="Completed"/> is still false: ask
/// <see cref="HadError"/> there.
/// </summary>
public sealed partial class AsyncResult<T> : FrameCondition, IAsyncResult<T>
{
    Action? onComplete, onSuccess;
    Action<T>? onSuccessResult;
    Action<string>? onError;

    public AsyncResult() { }

    public AsyncResult(Action? _onSuccess, Action<string>? _onError) : this(null, _onSuccess, _onError) { }

    public AsyncResult(Action? _onComplete, Action? _onSuccess, Action<string>? _onError)
    {
        onComplete = _onComplete;
        onSuccess = _onSuccess;
        onError = _onError;
    }

    public AsyncResult(Action<T>? _onSuccessResult, Action<string>? _onError) : this(null, _onSuccessResult, _onError) { }

    public AsyncResult(Action? _onComplete, Action<T>? _onSuccessResult, Action<string>? _onError)
    {
        onComplete = _onComplete;
        onSuccessResult = _onSuccessResult;
        onError = _onError;
    }

    public T? Result { get; private set; }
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

    public event Action<T>? OnSuccessResult
    {
        add { if (!Completed) onSuccessResult += value; else if (!HadError) value?.Invoke(Result!); }
        remove => onSuccessResult -= value;
    }

    public event Action<string>? OnError
    {
        add { if (!Completed) onError += value; else if (HadError) value?.Invoke(Error!); }
        remove => onError -= value;
    }

    public AsyncResult<T> Complete(T _result)
    {
        if (Completed) return this;
        Result = _result;
        onComplete?.Invoke();
        onSuccess?.Invoke();
        onSuccessResult?.Invoke(_result);
        taskView?.TrySetResult(_result);
        Completed = true;
        return this;
    }

    public AsyncResult<T> FailWithError(string _error)
    {
        if (Completed) return this;
        HadError = true;
        Error = _error;
        onComplete?.Invoke();
        onError?.Invoke(_error);
        if (Exception is null) taskView?.TrySetException(new InvalidOperationException(_error));
        Completed = true;
        return this;
    }

    public AsyncResult<T> FailWithError(string _error, T _result)
    {
        if (Completed) return this;
        Result = _result;
        return FailWithError(_error);
    }

    /// <summary>Fails the promise and then throws the exception on to the caller. For a quiet failure see <see cref="FailWithError(string)"/>.</summary>
    public AsyncResult<T> FailWithException(Exception _exception)
    {
        if (Completed) return this;
        Exception = _exception;
        taskView?.TrySetException(_exception);
        FailWithError(_exception.ToString());
        ExceptionDispatchInfo.Throw(_exception);        // keeps where it was first raised
        return this;
    }

    /// <inheritdoc cref="FailWithException(Exception)"/>
    public AsyncResult<T> FailWithException(Exception _exception, T _result)
    {
        if (Completed) return this;
        Result = _result;
        return FailWithException(_exception);
    }

    /// <summary>Cancels the task view and marks the promise, which can still be finished.</summary>
    public void Cancel()
    {
        if (Completed) return;
        taskView?.TrySetCanceled();
        Canceled = true;
    }

    public static AsyncResult<T> CreateAlreadyCompleted(T _result) => new AsyncResult<T>().Complete(_result);

    public static AsyncResult<T> CreateAlreadyFailed(string _error) => new AsyncResult<T>().FailWithError(_error);

    public static AsyncResult<T> CreateAlreadyFailed(string _error, T _result) => new AsyncResult<T>().FailWithError(_error, _result);
}
