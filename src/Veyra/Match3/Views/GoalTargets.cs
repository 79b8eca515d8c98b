namespace Veyra.Match3;

/// <summary>Finds the goal counter that a collected piece flies to.</summary>
static class GoalTargets
{
    /// <summary>The first one that hasn't exceeded its target.</summary>
    public static GoalTarget? FindOpenTarget(this IReadOnlyList<Goal> goals, Func<Goal, GoalTarget?> targetOf)
    {
        foreach (var goal in goals)
            if (goal != null && targetOf(goal) is { } target && target.CurrentCount <= target.TargetCount) return target;
        return null;
    }
}
