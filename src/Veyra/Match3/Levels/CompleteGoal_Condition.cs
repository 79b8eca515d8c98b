namespace Veyra.Match3;

/// <summary>Holds once a goal of the level is reached. That goal counts only while the section is in play.</summary>
public sealed class CompleteGoal_Condition : SectionProgressionCondition
{
    /// <summary>Without one the condition always holds.</summary>
    [Authored] public Goal? Goal { get; set; }

    public override int SettingsHash => Goal.OrNull()?.SettingsHash ?? 0;

    public override void OnLevelStart(BoardController _boardController) => SetEnabled(false);

    public override void OnActivated(BoardController _boardController) => SetEnabled(true);

    public override void OnDeactivated(BoardController _boardController) => SetEnabled(false);

    public override bool CanProgress(BoardController _boardController) => Goal == null || Goal.GoalCompete();

    /// <remarks>Boards leave out the missing entries of a level's goals, so those aren't counted.</remarks>
    public override SectionProgressionCondition Clone(IReadOnlyList<Goal?> _originalGoals, IReadOnlyList<Goal> _clonedGoals)
    {
        var copy = (CompleteGoal_Condition)base.Clone(_originalGoals, _clonedGoals);
        if (Goal == null) return copy;
        int index = 0;
        foreach (var original in _originalGoals)
        {
            if (original == null) continue;
            if (original == Goal)
            {
                copy.Goal = _clonedGoals[index];
                return copy;
            }
            index++;
        }
        throw new InvalidOperationException($"The condition {Name} waits for the goal {Goal.Name}, which is none of its level's.");
    }

    public override void SerializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData) =>
        throw new NotSupportedException("CompleteGoal_Condition doesn't support binary serialization (no method of serializing reference to existing goal)");

    /// <summary>Comes without a goal, so it always holds.</summary>
    public override void DeserializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData) { }

    void SetEnabled(bool enabled)
    {
        if (Goal != null) Goal.Enabled = enabled;
    }
}
