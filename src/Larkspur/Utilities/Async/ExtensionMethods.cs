using System.Runtime.CompilerServices;
using Engine;

namespace Larkspur.Utilities;

/// <summary>Connects tasks, promises and the engine's web operations.</summary>
public static class ExtensionMethods
{
    /// <summary>Makes a web operation awaitable. Awaiting it never throws: check the operation for the result.</summary>
    public static TaskAwaiter GetAwaiter(this WebOperation _operation)
    {
        var done = new TaskCompletionSource();
        _operation.Completed += _ => done.TrySetResult();
        return done.Task.GetAwaiter();
    }

    /// <summary>Runs a task without awaiting it; failures are logged.</summary>
    public static void FireAndForget(this Task _task) => _task.Forget();

    public static AsyncResult<T> AsAsyncResult<T>(this Task<T> _task) => AsyncResult<T>.FromTask(_task);

    public static async Task Then(this Task _task, Action _action)
    {
        await _task;
        _action();
    }

    public static async Task Then<TIn>(this Task<TIn> _task, Action<TIn> _action) => _action(await _task);

    public static async Task<TOut> Then<TOut>(this Task _task, Func<Task<TOut>> _next)
    {
        await _task;
        return await _next();
    }

    public static async Task<TOut> Then<TIn, TOut>(this Task<TIn> _task, Func<TIn, Task<TOut>> _next) => await _next(await _task);
}
