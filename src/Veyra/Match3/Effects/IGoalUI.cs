using System.Numerics;

namespace Veyra.Match3;

/// <summary>The goals on the level screen, as the board sees them. Places are in the world.</summary>
public interface IGoalUI
{
    /// <summary>Every icon shows that all its pieces have arrived.</summary>
    bool AllGoalsShownCompleted { get; }

    /// <summary>Where collected pieces fly to; (0, 0) for a goal without an icon.</summary>
    Vector2 GetGoalTargetPosition(GoalTarget _target);

    /// <summary>The counter of moves; (0, 0) without one.</summary>
    Vector2 GetTurnTargetPosition();

    /// <summary>A piece has arrived and is counted.</summary>
    void IncrementGoal(GoalTarget _target);

    /// <summary>A piece sets off.</summary>
    /// <returns>How many are reserved for the goal now.</returns>
    int IncrementGoalCount(GoalTarget _target);

    /// <summary>Shows only the goals of the section in play, where the others are hidden.</summary>
    void UpdateVisibleGoals();

    /// <summary>A piece hits the icon.</summary>
    void PulseGoalIcon(GoalTarget _target);
}
