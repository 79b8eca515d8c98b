using System.Diagnostics;
using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>
/// An async lock for the main thread, for flows that would otherwise interleave at their awaits. Waiting callers check once per
/// frame. Not reentrant: a flow that asks for a lock it already holds waits forever.
/// </summary>
public sealed class MainThreadLock
{
    /// <summary>Whether to log every lock.</summary>
    public static readonly bool LogMainThreadLocks = false;

    /// <summary>Kept as a trace because formatting it is slow, and only a warning needs the text.</summary>
    StackTrace? holder;

    /// <summary>Suppresses further warnings while the current holder has the lock.</summary>
    bool longLockLogged;

    /// <summary>Set while the player has a question to answer, when any wait is acceptable.</summary>
    public static bool PauseErrorLogging { get; set; }

    public bool LockActive { get; private set; }

    /// <summary>Where the lock was taken; null while it is free.</summary>
    public string? LockStackTrace => holder?.ToString();

    /// <summary>The holder's reason; null while it is free.</summary>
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

    /// <summary>A game in the background makes no progress, which isn't worth a warning.</summary>
    void OnAppLostFocus() => longLockLogged = true;

    /// <summary>One acquisition of the lock.</summary>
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
