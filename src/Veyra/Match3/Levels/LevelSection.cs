namespace Veyra.Match3;

/// <summary>One of the windows in which a level is played, one after the other, with what it takes to leave it.</summary>
public class LevelSection
{
    [Authored] SectionProgressionCondition?[] progressionConditions = [];

    public LevelSection() { }

    public LevelSection(Int2 _position) => Position = _position;

    /// <summary>Its corner: of a level's section at the lower left in the level's places, of a board's at the top left on the board.</summary>
    [Authored] public Int2 Position { get; set; }

    /// <summary>Entries may be missing in a level; the sections of boards have none missing.</summary>
    public IReadOnlyList<SectionProgressionCondition?> ProgressionConditions => progressionConditions;

    public void OnLevelStart(BoardController _boardController)
    {
        foreach (var condition in progressionConditions) condition.OrNull()?.OnLevelStart(_boardController);
    }

    public void OnActivated(BoardController _boardController)
    {
        foreach (var condition in progressionConditions) condition.OrNull()?.OnActivated(_boardController);
    }

    public void OnDeactivated(BoardController _boardController)
    {
        foreach (var condition in progressionConditions) condition.OrNull()?.OnDeactivated(_boardController);
    }

    public bool CanProgress(BoardController _boardController)
    {
        foreach (var condition in progressionConditions)
            if (condition.OrNull()?.CanProgress(_boardController) == false) return false;
        return true;
    }

    /// <summary>A section for other goals: its conditions look at those that stand for the original ones.</summary>
    public virtual LevelSection Clone(IReadOnlyList<Goal?> _originalGoals, IReadOnlyList<Goal> _clonedGoals)
    {
        var copy = (LevelSection)MemberwiseClone();
        if (progressionConditions.Length > 0)
            copy.progressionConditions = [.. progressionConditions.Where(condition => condition != null).Select(condition => condition!.Clone(_originalGoals, _clonedGoals))];
        return copy;
    }

    public LevelSection Clone(Int2 _newPosition, IReadOnlyList<Goal?> _originalGoals, IReadOnlyList<Goal> _clonedGoals)
    {
        var copy = Clone(_originalGoals, _clonedGoals);
        copy.Position = _newPosition;
        return copy;
    }

    internal void SetConditions(params SectionProgressionCondition?[] _conditions) => progressionConditions = _conditions;
}
