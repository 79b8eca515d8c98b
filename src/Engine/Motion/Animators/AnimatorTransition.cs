namespace Engine;

/// <summary>A way to another state, open when all its conditions hold.</summary>
/// <param name="Target">The state's place in the controller.</param>
/// <param name="After">How much of the clip must have played, 1 being all; null goes at any time.</param>
/// <param name="Blend">Seconds in which the fields glide from where they are into the new clip.</param>
sealed record AnimatorTransition(int Target, AnimatorCondition[] Conditions, float? After, float Blend)
{
    /// <summary>Only a trigger may lead from a state to itself: anything else would do so again in each frame.</summary>
    public bool CanRepeat { get; } = Conditions.Any(c => c.IsTrigger);

    public bool IsOpen(float[] values, float played)
    {
        if (After is { } after && played < after) return false;
        foreach (var condition in Conditions)
            if (!condition.Holds(values)) return false;
        return true;
    }
}
