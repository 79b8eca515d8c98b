using System.Numerics;
using Larkspur.Events;

namespace Veyra.Match3;

// The goals count what has arrived, not what has set off.
partial class LevelScreen : IGoalUI
{
    /// <summary>From one goal to the next: where up to three stand, and where four do.</summary>
    const float GoalDistance = 138, CloseGoalDistance = 104;

    /// <summary>Four goals are smaller than three.</summary>
    const float CloseGoalScale = 98 / 130f;

    [Authored] LevelGoalIcon goalIcon = null!;

    readonly List<LevelGoalIcon> goalIcons = [];

    public bool AllGoalsShownCompleted
    {
        get
        {
            foreach (var icon in goalIcons)
                if (!icon.IsComplete) return false;
            return goalIcons.Count > 0;
        }
    }

    public Vector2 GetGoalTargetPosition(GoalTarget _target) => Find(_target) is { } icon ? PlaceOf(icon.Transform) : Vector2.Zero;

    public Vector2 GetTurnTargetPosition() => PlaceOf(moves.Transform);

    public void IncrementGoal(GoalTarget _target)
    {
        Find(_target)?.CountOne();
        if (!string.IsNullOrEmpty(_target.TargetObject.CollectedEvent)) EventManager.Fire(_target.TargetObject.CollectedEvent, this);
    }

    public int IncrementGoalCount(GoalTarget _target) => Find(_target) is { } icon ? ++icon.Reserved : 0;

    public void UpdateVisibleGoals() { }

    public void PulseGoalIcon(GoalTarget _target) => Find(_target)?.Pulse();

    static Vector2 PlaceOf(Transform at) => new(at.Position.X, at.Position.Y);

    LevelGoalIcon? Find(GoalTarget target) => goalIcons.Find(icon => icon.Target == target);

    void ShowGoals()
    {
        GoalTarget[] targets = [.. match3Service.BoardController!.Goals.SelectMany(goal => goal.GetTargets())];
        bool isClose = targets.Length > 3;
        for (int i = 0; i < targets.Length; i++)
        {
            var icon = goalIcon.Instantiate(goalIcon.Transform.Parent!.Object);
            var rect = icon.Object.Rect!;
            rect.AnchoredPosition -= new Vector2(0, i * (isClose ? CloseGoalDistance : GoalDistance));
            if (isClose) rect.LocalScale = new(CloseGoalScale, CloseGoalScale, 1);
            icon.Show(targets[i], match3Service.ViewLibrary);
            goalIcons.Add(icon);
        }
        goalIcon.Object.SetActive(false);
    }
}
