using System.Diagnostics;
using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>
/// Lets one flow of the main thread after another through, where their awaits would mix them up. Whoever waits looks once a
/// frame. A flow that holds the lock and asks for it again waits for itself.
/// </summary>
public sealed class MainThreadLock
{
    /// <summary>Set it to follow every lock in the log.</summary>
    public static readonly bool LogMainThreadLocks = false;

    /// <summary>Kept as it was taken: only a warning needs its text, and that takes long to make.</summary>
    StackTrace? holder;

    /// <summary>No further warning while the present holder has the lock.</summary>
    bool longLockLogged;

    /// <summary>While a player has a question to answer, waits of any length are in order.</summary>
    public static bool PauseErrorLogging { get; set; }

    public bool LockActive { get; private set; }

    /// <summary>Where the lock was taken; null while it is free.</summary>
    public string? LockStackTrace => holder?.ToString();

    /// <summary>What the holder said it was for; null while it is free.</summary>
    public string? CurrentLockReason { get; private set; }

    [ProgramLoad]
    static void Init() => PauseErrorLogging = false;

    /// <summary>Waits until the lock is free and takes it. Dispose the result to free it.</summary>
    /// <param name="longWaitWarningTime">Seconds after which the log names who waits and who holds the lock.</param>
    public async Task<IDisposable> Lock(string reason, bool logErrorOnLongWait = true, float longWaitWarningTime = 15)
    {
        if (Service.TryGet<IPlayerSessionService>() is { } session)
        {
            session.AppLostFocus -= OnAppLostFocus;
            session.AppLostFocus += OnAppLostFocus;
        }
        double start = Clock.UnscaledTime;
        while (LockActive)
        {
            await Wait.NextFrame();
            if (!logErrorOnLongWait || longLockLogged || PauseErrorLogging || Clock.UnscaledTime - start <= longWaitWarningTime
                || !LockActive)
                continue;
            EngineLog.Warning($"Long wait for main thread lock, trying to: {reason}, waiting: {CurrentLockReason}, waiting on stack: "
                + $"\n{LockStackTrace}");
            longLockLogged = true;
        }
        if (LogMainThreadLocks) EngineLog.Info($"Main thread LOCKED: {reason}");
        (LockActive, longLockLogged, CurrentLockReason, holder) = (true, false, reason, new StackTrace(skipFrames: 1));
        return new UnlockOnDispose(this, reason);
    }

    void Unlock()
    {
        (LockActive, CurrentLockReason, holder) = (false, null, null);
        if (Service.TryGet<IPlayerSessionService>() is { } session) session.AppLostFocus -= OnAppLostFocus;
    }

    /// <summary>A game in the background makes no progress, which is nobody's fault.</summary>
    void OnAppLostFocus() => longLockLogged = true;

    /// <summary>Stands for one hold of the lock.</summary>
    public sealed class UnlockOnDispose(MainThreadLock mainThreadLock, string reason) : IDisposable
    {
        bool isDisposed;

        public void Dispose()
        {
            if (isDisposed) return;         // by now the lock may be somebody else's
            isDisposed = true;
            if (LogMainThreadLocks) EngineLog.Info($"Main thread UNLOCKED: {reason}");
            mainThreadLock.Unlock();
        }
    }
}
