using Engine;

namespace Larkspur.Utilities;

/// <summary>
/// Waits for an animator, looking at once and then once a frame. They also end, without an error, when the animator is gone or
/// switched off, or when the wait is cancelled.
/// </summary>
public static class AnimatorExtensions
{
    /// <summary>Until the present state, or the expected one, has played to its end.</summary>
    public static Task WaitAnimationCompleteAsync(this Animator _animator, int? _expectedStateHash = null, CancellationToken _cancellationToken = default) =>
        WaitFor(_animator, state => (_expectedStateHash is null || state.NameHash == _expectedStateHash) && state.NormalisedTime >= 1, _cancellationToken);

    public static Task WaitForStateAsync(this Animator _animator, int _waitStateHash, CancellationToken _cancellationToken = default) =>
        WaitFor(_animator, state => state.NameHash == _waitStateHash, _cancellationToken);

    static async Task WaitFor(Animator animator, Func<AnimatorStateInfo, bool> isReached, CancellationToken cancellation)
    {
        while (!cancellation.IsCancellationRequested && animator != null && animator.IsActiveAndEnabled && !isReached(animator.CurrentState))
            await Wait.NextFrame();
    }
}
