namespace Veyra.Match3;

/// <summary>
/// Waits of the board for its animations. They end without an error when the level does or the animator is gone or switched off,
/// and also when a state never comes: a fault in an animation must not keep a board from rest for good.
/// </summary>
public static class AnimationWaits
{
    /// <summary>In seconds of game time; no animation of a piece comes near it.</summary>
    public const float LongestWait = 5;

    /// <summary>Until a state has played to its end, or another one that may come in its place.</summary>
    public static async Task WaitForEndAsync(this Animator? _animator, int _stateHash, CancellationToken _cancel, int? _otherStateHash = null)
    {
        double limit = Clock.Time + LongestWait;
        while (!_cancel.IsCancellationRequested && _animator is { IsDestroyed: false, IsActiveAndEnabled: true })
        {
            var state = _animator.CurrentState;
            if (state.NormalisedTime >= 1 && (state.NameHash == _stateHash || state.NameHash == _otherStateHash)) return;
            if (Clock.Time >= limit)
            {
                EngineLog.Warning($"The animation of \"{_animator.Name}\" didn't come to the end that the board waits for.", _animator);
                return;
            }
            await Wait.NextFrame();
        }
    }
}
