namespace Veyra.Core;

/// <summary>Begins a call of the server that is built step by step.</summary>
public static class SafeServerCall
{
    public static SafeServerCall<T> Create<T>(Func<Task<T>> _serverCallTask) => new(_serverCallTask);

    /// <summary>A call without a value: the result that comes of it says nothing, only whether it was successful.</summary>
    public static SafeServerCall<AsyncCall.AsyncResult> Create(Func<Task> _serverCallTask) => new(async () =>
    {
        await _serverCallTask();
        return default;
    });
}
