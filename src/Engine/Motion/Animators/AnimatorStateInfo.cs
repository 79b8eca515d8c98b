namespace Engine;

/// <summary>Where an animator is.</summary>
/// <param name="NameHash">The state's name as <see cref="Animator.Hash"/> gives it.</param>
/// <param name="NormalisedTime">How often the clip has played: 1 is its end, and it grows on. A state without a clip starts at 1.</param>
/// <param name="Length">Seconds of the clip at normal speed; 0 without one.</param>
/// <param name="Speed">The state's own speed, which the animator's multiplies.</param>
public readonly record struct AnimatorStateInfo(int NameHash, float NormalisedTime, float Length, float Speed, bool Loops)
{
    public bool IsName(string name) => NameHash == Animator.Hash(name);
}
