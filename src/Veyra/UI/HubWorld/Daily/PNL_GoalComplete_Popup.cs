using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.DailyGoals;
using Veyra.Events;

namespace Veyra.UI;

/// <summary>Says in passing, wherever the player is, that a goal is done. It takes no input and holds nothing up.</summary>
public sealed class PNL_GoalComplete_Popup : UIPanel
{
    [Authored] UILocLabelBase goalDescription = null!;
    [Authored] float displayTime = 2.5f;
    [Authored] RectTransform note = null!;

    /// <summary>By the game's mode, as shares of the screen from its lower left corner.</summary>
    [Authored] Dictionary<string, Vector2> places = [];

    [Authored] Vector2 usualPlace;

    protected override void OnInit() => EventManager.Listen<GoalCompletedEvent>((_, done) => Announce(done.GoalId).Forget(), this);

    /// <summary>The mode may change while it shows.</summary>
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
