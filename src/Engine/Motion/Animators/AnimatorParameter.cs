namespace Engine;

/// <summary>A value by which code steers an animator. Truth values and triggers are 0 or 1.</summary>
public sealed record AnimatorParameter(string Name, AnimatorParameterKind Kind, float StartValue)
{
    public int Hash { get; } = Animator.Hash(Name);
}
