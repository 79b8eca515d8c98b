namespace Veyra.Match3;

/// <summary>One counter of a goal.</summary>
public class GoalTarget(Goal goal, IGoalTargetObject targetObject, int targetCount)
{
    public readonly Goal Goal = goal;
    public readonly IGoalTargetObject TargetObject = targetObject;
    public readonly int TargetCount = targetCount;

    /// <summary>May exceed <see cref="TargetCount"/>.</summary>
    public int CurrentCount { get; set; }

    public bool TargetAccomplished => CurrentCount >= TargetCount;

    public int Remaining => Math.Max(0, TargetCount - CurrentCount);

    /// <summary>How far the board is from reaching the target. The hint search compares sums of this.</summary>
    public virtual int GetGoalDistance(BoardState boardState) => Remaining;

    /// <summary>The same counter for a copy of its goal.</summary>
    public GoalTarget CopyFor(Goal copy)
    {
        var target = CreateFor(copy);
        target.CurrentCount = CurrentCount;
        return target;
    }

    protected virtual GoalTarget CreateFor(Goal copy) => new(copy, TargetObject, TargetCount);
}

/// <summary>What a goal's counter counts.</summary>
public interface IGoalTargetObject
{
    /// <summary>Name of the event fired each time the goal display counts one more; empty for none.</summary>
    string CollectedEvent { get; }

    /// <summary>What the goal display shows for it.</summary>
    Sprite? GetIcon(ViewLibrary viewLibrary);
}

/// <summary>A tile that gives gems of a colour when it is hit, such as a mixing pot. Colour goals target it first.</summary>
public interface IColourSource
{
    TileColour SpawnColour { get; }
}
