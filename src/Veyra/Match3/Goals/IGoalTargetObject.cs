namespace Veyra.Match3;

/// <summary>What a goal's counter counts.</summary>
public interface IGoalTargetObject
{
    /// <summary>Name of the event fired each time the goal display counts one more; empty for none.</summary>
    string CollectedEvent { get; }

    /// <summary>What the goal display shows for it.</summary>
    Sprite? GetIcon(ViewLibrary _viewLibrary);
}
