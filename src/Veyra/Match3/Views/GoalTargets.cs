namespace Veyra.Match3;

/// <summary>Finds the counter to which a collected piece flies.</summary>
static class GoalTargets
{
    /// <summary>The first one that hasn't passed what it asks for.</summary>
    public static GoalTarget? FindOpenTarget(this IReadOnlyList<Goal> goals, Func<Goal, GoalTarget?> targetOf)
    {
        foreach (var goal in goals)
            if (goal != null && targetOf(goal) is { } target && target.CurrentCount <= target.TargetCount) return target;
        return null;
    }
}
