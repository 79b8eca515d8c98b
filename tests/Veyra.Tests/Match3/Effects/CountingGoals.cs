using System.Numerics;
using Veyra.Match3;

namespace Veyra.Tests.Match3.Effects;

/// <summary>A goal panel that records its calls.</summary>
sealed class CountingGoals : IGoalUI
{
    public static readonly Vector2 Place = new(-6, 2);

    public int Reserved, Pulses, Counted;

    public bool AllGoalsShownCompleted => false;

    public Vector2 GetGoalTargetPosition(GoalTarget target) => Place;

    public Vector2 GetTurnTargetPosition() => Place;

    public void IncrementGoal(GoalTarget target) => Counted++;

    public int IncrementGoalCount(GoalTarget target) => ++Reserved;

    public void UpdateVisibleGoals() { }

    public void PulseGoalIcon(GoalTarget target) => Pulses++;
}
