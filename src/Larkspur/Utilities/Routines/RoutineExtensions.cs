using System.Collections;
using Engine;

namespace Larkspur.Utilities;

/// <summary>Runs a callback later, on a component that must stay active for it.</summary>
public static class RoutineExtensions
{
    /// <summary>At once, and without a routine, when the duration is 0 or less.</summary>
    public static Routine? WaitToExecute(this Component _behaviour, float _duration, Action? _callback, bool _useRealtime = false)
    {
        if (_duration > 0) return _behaviour.StartRoutine(CallbackAfterOperation_CR(new SecondsPassed(_duration, scaled: !_useRealtime), _callback));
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

    /// <summary>As soon as the condition holds or the time is up, whichever comes first.</summary>
    public static Routine ExecuteOnConditionOrAfterTime(this Component _behaviour, Func<bool> _condition, float _maxDuration, Action? _callback, bool _useRealtime = false) =>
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
