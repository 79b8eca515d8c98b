namespace Veyra.Core;

public sealed partial class MainThreadLock
{
    /// <summary>Stands for one hold of the lock.</summary>
    public sealed class UnlockOnDispose(MainThreadLock _mainThreadLock, string _reason) : IDisposable
    {
        bool isDisposed;

        public void Dispose()
        {
            if (isDisposed) return;         // by now the lock may be somebody else's
            isDisposed = true;
            if (LogMainThreadLocks) EngineLog.Info($"Main thread UNLOCKED: {_reason}");
            _mainThreadLock.Unlock();
        }
    }
}
