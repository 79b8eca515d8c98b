namespace Larkspur.Utilities;

/// <summary>A promise without a result.</summary>
public sealed class AsyncOperation(Action? _onComplete, Action? _onSuccess, Action<string>? _onError)
    : Promise(_onComplete, _onSuccess, _onError)
{
    public AsyncOperation() : this(null, null, null) { }

    public AsyncOperation(Action? _onSuccess, Action<string>? _onError) : this(null, _onSuccess, _onError) { }

    public AsyncOperation Complete()
    {
        if (!Completed) Succeed();
        return this;
    }

    public AsyncOperation FailWithError(string _error)
    {
        if (!Completed) Fail(_error);
        return this;
    }

    /// <summary>Fails the promise, then throws the exception to the caller.</summary>
    public AsyncOperation FailWithException(Exception _exception)
    {
        if (!Completed) Fail(_exception);
        return this;
    }

    public static AsyncOperation CreateAlreadyCompleted() => new AsyncOperation().Complete();

    public static AsyncOperation CreateAlreadyFailed(string _error) => new AsyncOperation().FailWithError(_error);
}

/// <summary>Work that finishes once, with success or with an error.</summary>
public interface IAsyncOperation
{
    bool Completed { get; }
    bool HadError { get; }
    string? Error { get; }
    Exception? Exception { get; }
    bool Canceled { get; }
    event Action? OnComplete;
    event Action? OnSuccess;
    event Action<string>? OnError;
    void Cancel();
}
