namespace Larkspur.Utilities;

/// <summary>Work that finishes once, and gives a result when it succeeds.</summary>
public interface IAsyncResult<T> : IAsyncOperation
{
    T? Result { get; }
    Task<T> Task { get; }
    event Action<T>? OnSuccessResult;
}
