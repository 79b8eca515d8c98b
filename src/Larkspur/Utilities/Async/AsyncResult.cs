namespace Larkspur.Utilities;

/// <summary>A promise with a result.</summary>
public sealed partial class AsyncResult<T> : Promise, IAsyncResult<T>
{
    Action<T>? onSuccessResult;

    public AsyncResult() : base(null, null, null) { }

    public AsyncResult(Action? _onSuccess, Action<string>? _onError) : base(null, _onSuccess, _onError) { }

    public AsyncResult(Action? _onComplete, Action? _onSuccess, Action<string>? _onError) : base(_onComplete, _onSuccess, _onError) { }

    public AsyncResult(Action<T>? _onSuccessResult, Action<string>? _onError) : this(null, _onSuccessResult, _onError) { }

    public AsyncResult(Action? _onComplete, Action<T>? _onSuccessResult, Action<string>? _onError) : base(_onComplete, null, _onError) => onSuccessResult = _onSuccessResult;

    public T? Result { get; private set; }

    public event Action<T>? OnSuccessResult
    {
        add { if (!Completed) onSuccessResult += value; else if (!HadError) value?.Invoke(Result!); }
        remove => onSuccessResult -= value;
    }

    public AsyncResult<T> Complete(T _result)
    {
        if (Completed) return this;
        Result = _result;
        Succeed();
        return this;
    }

    public AsyncResult<T> FailWithError(string _error)
    {
        if (!Completed) Fail(_error);
        return this;
    }

    public AsyncResult<T> FailWithError(string _error, T _result)
    {
        if (!Completed) Result = _result;
        return FailWithError(_error);
    }

    /// <summary>Fails the promise and then throws the exception on to the caller. For a quiet failure see <see cref="FailWithError(string)"/>.</summary>
    public AsyncResult<T> FailWithException(Exception _exception)
    {
        if (!Completed) Fail(_exception);
        return this;
    }

    /// <inheritdoc cref="FailWithException(Exception)"/>
    public AsyncResult<T> FailWithException(Exception _exception, T _result)
    {
        if (!Completed) Result = _result;
        return FailWithException(_exception);
    }

    public static AsyncResult<T> CreateAlreadyCompleted(T _result) => new AsyncResult<T>().Complete(_result);

    public static AsyncResult<T> CreateAlreadyFailed(string _error) => new AsyncResult<T>().FailWithError(_error);

    public static AsyncResult<T> CreateAlreadyFailed(string _error, T _result) => new AsyncResult<T>().FailWithError(_error, _result);
}
