using Engine;

namespace Larkspur.Utilities;

/// <summary>A promise with a result.</summary>
public sealed class AsyncResult<T> : Promise, IAsyncResult<T>
{
    Action<T>? onSuccessResult;

    public AsyncResult() : base(null, null, null) { }

    public AsyncResult(Action? _onSuccess, Action<string>? _onError) : base(null, _onSuccess, _onError) { }

    public AsyncResult(Action? _onComplete, Action? _onSuccess, Action<string>? _onError) : base(_onComplete, _onSuccess, _onError) { }

    public AsyncResult(Action<T>? _onSuccessResult, Action<string>? _onError) : this(null, _onSuccessResult, _onError) { }

    public AsyncResult(Action? _onComplete, Action<T>? _onSuccessResult, Action<string>? _onError) : base(_onComplete, null, _onError) =>
        onSuccessResult = _onSuccessResult;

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

    /// <summary>
    /// Fails the promise, then throws the exception to the caller. To fail without throwing, use
    /// <see cref="FailWithError(string)"/>.
    /// </summary>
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

    // Converting between promises and tasks.

    TaskCompletionSource<T>? taskView;

    /// <summary>The promise as a task, created on first use.</summary>
    public Task<T> Task
    {
        get
        {
            if (taskView != null) return taskView.Task;
            taskView = new TaskCompletionSource<T>();
            if (Completed)
            {
                if (Exception != null) taskView.SetException(Exception);
                else if (HadError) taskView.SetException(new InvalidOperationException(Error));
                else taskView.SetResult(Result!);
            }
            return taskView.Task;
        }
    }

    public static implicit operator Task<T>(AsyncResult<T> _promise) => _promise.Task;

    private protected override void TellSuccess()
    {
        onSuccessResult?.Invoke(Result!);
        taskView?.TrySetResult(Result!);
    }

    private protected override void TellFailure(Exception failure) => taskView?.TrySetException(failure);

    private protected override void TellCancelled() => taskView?.TrySetCanceled();

    /// <summary>A promise that completes with the task. A failed or cancelled task fails it.</summary>
    public static AsyncResult<T> FromTask(Task<T> _task)
    {
        var promise = new AsyncResult<T>();
        promise.Follow(_task).Forget();
        return promise;
    }

    /// <summary>A promise that completes with the function's task. Failures are also logged.</summary>
    public static AsyncResult<T> FromTask(Func<Task<T>> _factory)
    {
        var promise = new AsyncResult<T>();
        promise.Run(_factory).Forget();
        return promise;
    }

    async Task Follow(Task<T> task)
    {
        T result;
        try { result = await task; }
        catch (Exception failure) { FailWithException(failure); return; }
        Complete(result);
    }

    async Task Run(Func<Task<T>> factory)
    {
        try { Complete(await factory()); }
        catch (Exception failure) { FailWithException(failure); }
    }
}

/// <summary>Work that finishes once, and gives a result when it succeeds.</summary>
public interface IAsyncResult<T> : IAsyncOperation
{
    T? Result { get; }
    Task<T> Task { get; }
    event Action<T>? OnSuccessResult;
}
