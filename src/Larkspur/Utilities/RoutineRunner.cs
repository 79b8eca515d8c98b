using System.Collections;
using Engine;

namespace Larkspur.Utilities;

/// <summary>Runs coroutines for code that has no component of its own. On request, runs at most one for each owner.</summary>
public static class RoutineRunner
{
    /// <summary>Hosts the coroutines, on an object that persists across scenes.</summary>
    public sealed class RunningMan : Component
    {
        public static bool ApplicationHasQuit { get; private set; }

        protected override void OnApplicationQuit() => ApplicationHasQuit = true;

        [ProgramLoad]
        static void Reset() => ApplicationHasQuit = false;
    }

    static readonly Dictionary<object, Routine> registeredRoutines = [];
    static RunningMan? runner;

    static RunningMan? Instance
    {
        get
        {
            if (runner != null || RunningMan.ApplicationHasQuit) return runner;
            runner = Scenes.Find<RunningMan>(includeInactive: true);
            if (runner != null) return runner;
            registeredRoutines.Clear();         // their coroutines ended with the previous runner
            var host = new SceneObject(nameof(RoutineRunner));
            Scenes.KeepAcrossScenes(host);
            return runner = host.AddComponent<RunningMan>();
        }
    }

    public static Routine StartRoutine(IEnumerator _routine) =>
        (Instance ?? throw new InvalidOperationException("RoutineRunner@ No routine can start while the application quits"))
            .StartRoutine(_routine);

    public static void StopRoutine(Routine _routine) => _routine.Stop();

    public static bool HasRegisteredRoutine(object _key) => registeredRoutines.ContainsKey(_key);

    /// <summary>Starts an owner's coroutine, and stops its earlier one.</summary>
    /// <exception cref="OperationCanceledException">
    /// The earlier coroutine is still running, and <paramref name="_throwOnDuplicate"/> is set.
    /// </exception>
    public static Routine StartRegisteredRoutine(object _key, IEnumerator _routine, bool _throwOnDuplicate = false)
    {
        if (registeredRoutines.ContainsKey(_key))
        {
            if (_throwOnDuplicate)
                throw new OperationCanceledException(
                    $"RoutineRunner was asked to start another routine for the registering object '{_key}'");
            StopRegisteredRoutine(_key);
        }
        var entry = new RegisteredSteps(_routine);
        var handle = StartRoutine(entry.Run());
        // During its first step, the coroutine may have ended, or started another one for its owner, which then replaces it.
        if (registeredRoutines.ContainsKey(_key)) handle.Stop();
        if (!handle.IsRunning) return handle;
        registeredRoutines.Add(_key, handle);
        entry.Ended = () =>
        {
            if (registeredRoutines.GetValueOrDefault(_key) == handle) registeredRoutines.Remove(_key);
        };
        return handle;
    }

    public static bool StopRegisteredRoutine(object _key)
    {
        if (!registeredRoutines.Remove(_key, out var handle)) return false;
        handle.Stop();
        return true;
    }
}

/// <summary>Makes a coroutine wait until a test passes, which is checked once a frame.</summary>
public sealed class FrameTest(Func<bool> test) : FrameCondition
{
    public override bool KeepsWaiting => !test();
}

/// <summary>Runs a coroutine's steps and reports when it ends, even if it fails or is stopped.</summary>
sealed class RegisteredSteps(IEnumerator steps)
{
    public Action? Ended { get; set; }

    public IEnumerator Run()
    {
        try
        {
            while (steps.MoveNext()) yield return steps.Current;
        }
        finally
        {
            (steps as IDisposable)?.Dispose();      // the coroutine's own clean-up
            Ended?.Invoke();
        }
    }
}

/// <summary>Runs a callback later, on a component that must stay active for it.</summary>
public static class RoutineExtensions
{
    /// <summary>Runs the callback immediately, without a coroutine, if the duration is 0 or less.</summary>
    public static Routine? WaitToExecute(this Component _behaviour, float _duration, Action? _callback, bool _useRealtime = false)
    {
        if (_duration > 0)
            return _behaviour.StartRoutine(CallbackAfterOperation_CR(new SecondsPassed(_duration, scaled: !_useRealtime), _callback));
        _callback?.Invoke();
        return null;
    }

    public static Routine ExecuteAtEndOfFrame(this Component _behaviour, Action? _callback) =>
        _behaviour.StartRoutine(CallbackAfterOperation_CR(new EndOfFrame(), _callback));

    public static Routine ExecuteAfterFrames(this Component _behaviour, int _frames, Action? _callback)
    {
        int counter = 0;
        return _behaviour.StartRoutine(CallbackAfterOperation_CR(new FrameTest(() => counter++ >= _frames), _callback));
    }

    /// <summary>Runs the callback when the condition holds or the time is up, whichever comes first.</summary>
    public static Routine ExecuteOnConditionOrAfterTime(this Component _behaviour, Func<bool> _condition, float _maxDuration,
        Action? _callback, bool _useRealtime = false) =>
        _behaviour.StartRoutine(WaitForConditionOrTime_CR(_condition, _maxDuration, _useRealtime, _callback));

    static IEnumerator CallbackAfterOperation_CR(FrameCondition instruction, Action? callback)
    {
        yield return instruction;
        callback?.Invoke();
    }

    static IEnumerator WaitForConditionOrTime_CR(Func<bool> condition, float maxDuration, bool useRealtime, Action? callback)
    {
        for (float timer = 0; timer < maxDuration && !condition(); timer += useRealtime ? Clock.UnscaledDeltaTime : Clock.DeltaTime)
            yield return null;
        callback?.Invoke();
    }
}
