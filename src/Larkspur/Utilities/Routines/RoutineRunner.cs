using System.Collections;
using Engine;

namespace Larkspur.Utilities;

/// <summary>
/// Runs frame routines for code that has no component of its own, and keeps at most one routine for each owner that asks for
/// that.
/// </summary>
public static class RoutineRunner
{
    /// <summary>Hosts the routines on an object that outlives every scene.</summary>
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
            registeredRoutines.Clear();         // their routines died with the former runner
            var host = new SceneObject(nameof(RoutineRunner));
            Scenes.KeepAcrossScenes(host);
            return runner = host.AddComponent<RunningMan>();
        }
    }

    public static Routine StartRoutine(IEnumerator _routine) =>
        (Instance ?? throw new InvalidOperationException("RoutineRunner@ No routine can start while the application quits")).StartRoutine(_routine);

    public static void StopRoutine(Routine _routine) => _routine.Stop();

    public static bool HasRegisteredRoutine(object _key) => registeredRoutines.ContainsKey(_key);

    /// <summary>Starts a routine for an owner in place of its earlier one, or refuses while that runs.</summary>
    /// <exception cref="OperationCanceledException">The owner's routine still runs and <paramref name="_throwOnDuplicate"/> is set.</exception>
    public static Routine StartRegisteredRoutine(object _key, IEnumerator _routine, bool _throwOnDuplicate = false)
    {
        if (registeredRoutines.ContainsKey(_key))
        {
            if (_throwOnDuplicate) throw new OperationCanceledException($"RoutineRunner was asked to start another routine for the registering object '{_key}'");
            StopRegisteredRoutine(_key);
        }
        var entry = new RegisteredSteps(_routine);
        var handle = StartRoutine(entry.Run());
        // In its first step the routine may have ended, or have started another for its owner, which takes its place.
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
