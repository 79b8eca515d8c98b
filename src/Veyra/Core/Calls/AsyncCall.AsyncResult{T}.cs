namespace Veyra.Core;

public static partial class AsyncCall
{
    /// <summary>How work ended, and what came of it.</summary>
    public readonly struct AsyncResult<T>
    {
        /// <summary>A default value when the work failed.</summary>
        public readonly T Result;

        public readonly bool Successful;

        /// <summary>What it failed with; null when it succeeded.</summary>
        public readonly Exception? Error;

        public AsyncResult(T _result) => (Result, Successful) = (_result, true);

        public AsyncResult(Exception _error) => (Result, Error) = (default!, _error);
    }
}
