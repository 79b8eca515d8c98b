using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.DailyGoals;
using Veyra.Events;

namespace Veyra.UI;

/// <summary>A brief notice, on any screen, that a goal is done. It takes no input and blocks nothing.</summary>
public sealed class PNL_GoalComplete_Popup : UIPanel
{
    [Authored] UILocLabelBase goalDescription = null!;
    [Authored] float displayTime = 2.5f;
    [Authored] RectTransform note = null!;

    /// <summary>Its place in each game mode, as fractions of the screen from the lower left corner.</summary>
    [Authored] Dictionary<string, Vector2> places = [];

    [Authored] Vector2 usualPlace;

    protected override void OnInit() => EventManager.Listen<GoalCompletedEvent>((_, done) => Announce(done.GoalId).Forget(), this);

    /// <summary>Runs every frame, as the mode may change while the notice is showing.</summary>
    protected override void LateUpdate() =>
        note.AnchorMin = note.AnchorMax = note.Pivot = places.GetValueOrDefault(GameFSM.FSM.CurrentState?.Name ?? "", usualPlace);

    async Task Announce(string goalId)
    {
        var goals = Service.Get<GoalService>();
        if (!IsPanelClosed || !GameFrameworkBootstrapper.FrameworkInitialised || !goals.GoalsUnlocked) return;
        if (goals.GetGoal(goalId) is not { GoalGenerator: { } generator } goal) return;
        UIPanelService.Show(PanelId);
        goalDescription.Set(generator.GetGoalLocId(goal), generator.GetLocSubStrings(goal));
        await Wait.UnscaledSeconds(displayTime, Lifetime);
        UIPanelService.Hide(PanelId);
    }
}
