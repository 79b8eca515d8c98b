namespace Veyra.Match3;

/// <summary>One counter of a goal.</summary>
public class GoalTarget(Goal _goal, IGoalTargetObject _targetObject, int _targetCount)
{
    public readonly Goal Goal = _goal;
    public readonly IGoalTargetObject TargetObject = _targetObject;
    public readonly int TargetCount = _targetCount;

    /// <summary>May pass the count that is asked for.</summary>
    public int CurrentCount { get; set; }

    public bool TargetAccomplished => CurrentCount >= TargetCount;

    public int Remaining => Math.Max(0, TargetCount - CurrentCount);

    /// <summary>How far the board is from reaching the target. The hint search compares sums of this.</summary>
    public virtual int GetGoalDistance(BoardState _boardState) => Remaining;

    /// <summary>The same counter in the hands of a goal's copy.</summary>
    public GoalTarget CopyFor(Goal _copy)
    {
        var target = CreateFor(_copy);
        target.CurrentCount = CurrentCount;
        return target;
    }

    protected virtual GoalTarget CreateFor(Goal _copy) => new(_copy, TargetObject, TargetCount);
}
