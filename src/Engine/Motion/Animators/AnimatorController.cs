namespace Engine;

/// <summary>
/// A small state machine from a file: parameters, states with their transitions, and clips. Animators share it; what they
/// are at, they keep themselves.
/// </summary>
public sealed class AnimatorController
{
    internal AnimatorController(string name, AnimatorParameter[] parameters, AnimatorState[] states, AnimatorTransition[] fromAny, AnimationClip[] clips, int start)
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
