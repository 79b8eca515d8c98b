using Engine;

namespace Larkspur.Utilities;

// The bridge between promises and awaited tasks.
public sealed partial class AsyncResult<T>
{
    TaskCompletionSource<T>? taskView;

    /// <summary>The promise as a task; made when it is first asked for.</summary>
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

    /// <summary>A promise that ends as the task does. A failed or cancelled task fails it.</summary>
    public static AsyncResult<T> FromTask(Task<T> _task)
    {
        var promise = new AsyncResult<T>();
        promise.Follow(_task).Forget();
        return promise;
    }

    /// <summary>A promise that ends as the work does. A failure also reaches the log.</summary>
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
