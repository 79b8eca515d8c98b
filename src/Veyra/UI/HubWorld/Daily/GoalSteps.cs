using Veyra.Core;
using Veyra.UI;

namespace Veyra.Tutorial;

/// <summary>Waits until the goals popup is open and has stopped animating.</summary>
public sealed class WaitGoalsPanelOpen_FTUEStep : FTUEStep
{
    internal override bool WaitsForGame => true;

    protected override async Task Run(CancellationToken cancellationToken)
    {
        await Wait.Until(static () => FSM_HubWorld.IsOpen(UIPopupIds.PopupGoals) && !Panels.PanelsAnimating, cancellationToken);
        await Wait.NextFrame(cancellationToken);
    }
}

/// <summary>Waits until the first completed goal has been claimed. Skipped if there is none.</summary>
public sealed class WaitClaimGoal_FTUEStep : WaitClickButton_FTUEStep
{
    static UI_GoalEntry? Claimable =>
        Panels.GetPanel(UIPopupIds.PopupGoals).GetComponentsInChildren<UI_GoalEntry>().FirstOrDefault(line => line.IsClaimable);

    public override Task RunStep(CancellationToken cancellationToken) =>
        Claimable is null ? Task.CompletedTask : base.RunStep(cancellationToken);

    protected override Task<SceneObject?> GetDarkenatorTarget(string darkenatorId) => Task.FromResult(Claimable?.ClaimButton);

    /// <summary>Keeps the list scrolled to the top, where that goal is.</summary>
    protected override async Task Run(CancellationToken cancellationToken)
    {
        var list = Panels.GetPanel(UIPopupIds.PopupGoals).GetComponentInChildren<ScrollView>()!;
        list.NormalizedPosition = new(0, 1);
        list.Vertical = false;
        try { await base.Run(cancellationToken); }
        finally { list.Vertical = true; }
    }
}
