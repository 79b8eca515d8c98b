namespace Engine;

/// <summary>A state of an animator: a clip that plays, and the ways out.</summary>
sealed record AnimatorState(string Name, AnimationClip? Clip, float Speed, AnimatorTransition[] Transitions)
{
    public int Hash { get; } = Animator.Hash(Name);
}
