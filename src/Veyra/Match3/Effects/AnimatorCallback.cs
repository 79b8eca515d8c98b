namespace Veyra.Match3;

/// <summary>
/// Notifies code of moments in an animation: clips call <see cref="RunCallback"/> and <see cref="RunNamedCallback"/> by name. After
/// taking an animated object from a pool, clear the callbacks that its last user left here.
/// </summary>
public sealed class AnimatorCallback : Component
{
    [Authored] AuthoredEvent EngineCallback = new();
    [Authored] List<NamedCallbackEngineEvent> namedEngineCallbacks = [];

    readonly Dictionary<string, Action> namedCallbacks = [];

    /// <summary>Handlers run in the order in which they were added, before those bound in content.</summary>
    public event Action? Callback;

    public void RunCallback()
    {
        Callback?.Invoke();
        EngineCallback.Invoke();
    }

    /// <summary>Removes all callbacks added by code.</summary>
    public void ClearCallback() => Callback = null;

    /// <summary>Runs the first callback bound to the name in content, then those added by code.</summary>
    public void RunNamedCallback(string callback)
    {
        namedEngineCallbacks.Find(entry => entry.name == callback)?.callback.Invoke();
        if (namedCallbacks.TryGetValue(callback, out var run)) run();
    }

    public void SubscribeNamedCallback(string callback, Action action) =>
        namedCallbacks[callback] = namedCallbacks.TryGetValue(callback, out var present) ? present + action : action;

    /// <summary>Removes the action. If it was added several times, only the last one goes.</summary>
    public void UnsubscribeNamedCallback(string callback, Action action)
    {
        if (!namedCallbacks.TryGetValue(callback, out var present)) return;
        if (present - action is { } left) namedCallbacks[callback] = left;
        else namedCallbacks.Remove(callback);
    }

    public void ClearNamedCallbacks() => namedCallbacks.Clear();

    /// <summary>A callback that content binds to a name.</summary>
    public sealed class NamedCallbackEngineEvent
    {
        public string name = "";
        public AuthoredEvent callback = new();
    }
}

/// <summary>
/// Lets the board wait for its animations. A wait ends without an error when the level ends, when the animator is gone or switched
/// off, and after a timeout: a faulty animation must not keep the board from resting for ever.
/// </summary>
public static class AnimationWaits
{
    /// <summary>In seconds of game time. No animation of a piece takes nearly as long.</summary>
    public const float LongestWait = 5;

    /// <summary>Waits until a state, or another that may come in its place, has played to its end.</summary>
    public static Task WaitForEndAsync(this Animator? animator, int stateHash, CancellationToken cancel, int? otherStateHash = null) =>
        animator.WaitUntilAsync(
            state => state.NormalisedTime >= 1 && (state.NameHash == stateHash || state.NameHash == otherStateHash), cancel);

    /// <summary>Waits until a state is reached.</summary>
    public static async Task WaitUntilAsync(this Animator? animator, Func<AnimatorStateInfo, bool> isReached, CancellationToken cancel)
    {
        double limit = Clock.Time + LongestWait;
        while (!cancel.IsCancellationRequested && animator is { IsDestroyed: false, IsActiveAndEnabled: true })
        {
            if (isReached(animator.CurrentState)) return;
            if (Clock.Time >= limit)
            {
                EngineLog.Warning($"The animation of \"{animator.Name}\" didn't come to the state that the board waits for.", animator);
                return;
            }
            await Wait.NextFrame();
        }
    }
}
