namespace Veyra.Match3;

/// <summary>Something that has to hold before play moves on to the next section.</summary>
public abstract class SectionProgressionCondition : SettingsAsset
{
    /// <summary>A fingerprint of what it asks for.</summary>
    public abstract int SettingsHash { get; }

    public abstract void OnLevelStart(BoardController _boardController);

    /// <summary>When its section comes into play.</summary>
    public abstract void OnActivated(BoardController _boardController);

    /// <summary>When its section is left.</summary>
    public abstract void OnDeactivated(BoardController _boardController);

    public abstract bool CanProgress(BoardController _boardController);

    /// <summary>A condition for other goals, which stand for the original ones in the same order.</summary>
    public virtual SectionProgressionCondition Clone(IReadOnlyList<Goal?> _originalGoals, IReadOnlyList<Goal> _clonedGoals) =>
        (SectionProgressionCondition)MemberwiseClone();
}
