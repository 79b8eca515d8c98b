namespace Engine;

/// <summary>
/// A small state machine from a file: parameters, states with their transitions, and clips. Animators share it,
/// but each keeps its own progress.
/// </summary>
public sealed class AnimatorController
{
    internal AnimatorController(string name, AnimatorParameter[] parameters, AnimatorState[] states, AnimatorTransition[] fromAny,
        AnimationClip[] clips, int start)
    {
        Name = name;
        Parameters = parameters;
        States = states;
        FromAny = fromAny;
        Clips = clips;
        Start = start;
    }

    public string Name { get; }

    public IReadOnlyList<AnimatorParameter> Parameters { get; }

    public IReadOnlyList<AnimationClip> Clips { get; }

    internal AnimatorState[] States { get; }

    internal AnimatorTransition[] FromAny { get; }

    /// <summary>The state in which an animator begins.</summary>
    internal int Start { get; }

    public AnimationClip? FindClip(string name)
    {
        foreach (var clip in Clips)
            if (clip.Name == name) return clip;
        return null;
    }

    internal int FindParameter(int hash)
    {
        for (int i = 0; i < Parameters.Count; i++)
            if (Parameters[i].Hash == hash) return i;
        return -1;
    }

    internal int FindState(int hash) => Array.FindIndex(States, s => s.Hash == hash);
}

/// <summary>A state of an animator: the clip that it plays, and its transitions.</summary>
sealed record AnimatorState(string Name, AnimationClip? Clip, float Speed, AnimatorTransition[] Transitions)
{
    public int Hash { get; } = Animator.Hash(Name);
}

/// <summary>A transition to another state, taken when all its conditions hold.</summary>
/// <param name="Target">The state's index in the controller.</param>
/// <param name="After">How much of the clip must have played, where 1 is all of it; null allows any time.</param>
/// <param name="Blend">How many seconds the fields take to blend from their current values into the new clip.</param>
sealed record AnimatorTransition(int Target, AnimatorCondition[] Conditions, float? After, float Blend)
{
    /// <summary>Among transitions from any state, only a trigger may re-enter the current one: others would do so in every frame.</summary>
    public bool CanRepeat { get; } = Conditions.Any(c => c.IsTrigger);

    public bool IsOpen(float[] values, float played)
    {
        if (After is { } after && played < after) return false;
        foreach (var condition in Conditions)
            if (!condition.Holds(values)) return false;
        return true;
    }
}

/// <summary>One condition of a transition.</summary>
/// <param name="Parameter">The parameter's index in the controller.</param>
/// <param name="IsTrigger">Whether the transition resets the parameter.</param>
readonly record struct AnimatorCondition(int Parameter, bool IsTrigger, AnimatorComparison Comparison, float Value)
{
    public bool Holds(float[] values) => Comparison switch
    {
        AnimatorComparison.Equal => values[Parameter] == Value,
        AnimatorComparison.NotEqual => values[Parameter] != Value,
        AnimatorComparison.Above => values[Parameter] > Value,
        _ => values[Parameter] < Value,
    };
}

enum AnimatorComparison { Equal, NotEqual, Above, Below }

/// <summary>A value with which code controls an animator. Booleans and triggers are 0 or 1.</summary>
public sealed record AnimatorParameter(string Name, AnimatorParameterKind Kind, float StartValue)
{
    public int Hash { get; } = Animator.Hash(Name);
}

public enum AnimatorParameterKind
{
    Bool,
    Int,
    Float,

    /// <summary>Set until a transition has used it.</summary>
    Trigger,
}
