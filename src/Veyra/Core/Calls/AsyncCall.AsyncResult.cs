namespace Veyra.Core;

public static partial class AsyncCall
{
    /// <summary>How work without a value ended.</summary>
    public readonly struct AsyncResult
    {
        public readonly bool Successful;

        /// <summary>What it failed with; null when it succeeded.</summary>
        public readonly Exception? Error;

        /// <summary>A success, whatever is given.</summary>
        public AsyncResult(bool _) => Successful = true;

        public AsyncResult(Exception _error) => Error = _error;
    }
}
