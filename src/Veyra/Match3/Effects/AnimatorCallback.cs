namespace Veyra.Match3;

/// <summary>
/// Tells code of moments in an animation: clips call <see cref="RunCallback"/> and <see cref="RunNamedCallback"/> by name.
/// Whoever takes an animated object out of a pool clears what its former user has left here.
/// </summary>
public sealed class AnimatorCallback : Component
{
    [Authored] AuthoredEvent EngineCallback = new();
    [Authored] List<NamedCallbackEngineEvent> namedEngineCallbacks = [];

    readonly Dictionary<string, Action> namedCallbacks = [];

    /// <summary>Runs in the order in which they were added, before what content has bound.</summary>
    public event Action? Callback;

    public void RunCallback()
    {
        Callback?.Invoke();
        EngineCallback.Invoke();
    }

    /// <summary>Removes all callbacks of code.</summary>
    public void ClearCallback() => Callback = null;

    /// <summary>Runs what content has bound to the name, the first entry only, and then the callbacks of code.</summary>
    public void RunNamedCallback(string callback)
    {
        namedEngineCallbacks.Find(entry => entry.name == callback)?.callback.Invoke();
        if (namedCallbacks.TryGetValue(callback, out var run)) run();
    }

    public void SubscribeNamedCallback(string callback, Action action) =>
        namedCallbacks[callback] = namedCallbacks.TryGetValue(callback, out var present) ? present + action : action;

    /// <summary>Takes the action away again: the one added last if it was added several times.</summary>
    public void UnsubscribeNamedCallback(string callback, Action action)
    {
        if (!namedCallbacks.TryGetValue(callback, out var present)) return;
        if (present - action is { } left) namedCallbacks[callback] = left;
        else namedCallbacks.Remove(callback);
    }

    public void ClearNamedCallbacks() => namedCallbacks.Clear();

    /// <summary>What content runs at a moment with a name.</summary>
    public sealed class NamedCallbackEngineEvent
    {
        public string name = "";
        public AuthoredEvent callback = new();
    }
}

/// <summary>
/// Waits of the board for its animations. They end without an error when the level does or the animator is gone or switched off,
/// and also when a state never comes: a fault in an animation must not keep a board from rest for good.
/// </summary>
public static class AnimationWaits
{
    /// <summary>In seconds of game time; no animation of a piece comes near it.</summary>
    public const float LongestWait = 5;

    /// <summary>Until a state has played to its end, or another one that may come in its place.</summary>
    public static Task WaitForEndAsync(this Animator? animator, int stateHash, CancellationToken cancel, int? otherStateHash = null) =>
        animator.WaitUntilAsync(
            state => state.NormalisedTime >= 1 && (state.NameHash == stateHash || state.NameHash == otherStateHash), cancel);

    /// <summary>Until a state that will do.</summary>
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
