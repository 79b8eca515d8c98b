using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;

namespace Veyra.Tutorial;

// Steps that wait for the game, or do something for the player.

public sealed class ShowPopup_FTUEStep : FTUEStep
{
    [Authored] LocID popupTitle = new(), popupBody = new();

    protected override Task Run(CancellationToken cancellationToken) =>
        Panels.GetPopup(UIPopupIds.PopupDefault).SetTitle(popupTitle).SetBodyText(popupBody).ShowPopupAsync();
}

public sealed class ReturnNarrative_FTUEStep : FTUEStep
{
    protected override Task Run(CancellationToken cancellationToken)
    {
        GameFSM.FSM.ChangeStateAsync("Narrative").Forget();
        return Task.CompletedTask;
    }
}

/// <summary>Waits until the game is in a certain mode.</summary>
public sealed class WaitForState_FTUEStep : FTUEStep
{
    [Authored] string waitState = "";

    public override string Description => waitState;

    protected override Task Run(CancellationToken cancellationToken) => GameFSM.FSM.WaitEnterStateAsync(waitState);
}

public sealed class WaitFrames_FTUEStep : FTUEStep
{
    [Authored] int waitFrames = 1;

    public override string Description => $"Wait {waitFrames} frame{(waitFrames == 1 ? "" : "s")}";

    internal override bool WaitsForGame => true;

    protected override Task Run(CancellationToken cancellationToken) => Wait.Frames(waitFrames, cancellationToken).AsTask();
}

public sealed class WaitSeconds_FTUEStep : FTUEStep
{
    [Authored] float waitSeconds = 1;

    public override string Description => $"Wait {waitSeconds}s";

    internal override bool WaitsForGame => true;

    protected override Task Run(CancellationToken cancellationToken) =>
        Wait.Milliseconds((int)(waitSeconds * 1000), cancellationToken).AsTask();
}

/// <summary>Waits until no panel is animating, and no transition covers the screen.</summary>
public sealed class WaitPanelAnimationsComplete_FTUEStep : FTUEStep
{
    internal override bool WaitsForGame => true;

    protected override async Task Run(CancellationToken cancellationToken)
    {
        // The panel that started the lesson may not have begun to appear yet.
        do await Wait.NextFrame(cancellationToken);
        while (Panels.PanelsAnimating || Service.Get<ILoadingTransitionService>().IsCovering);
    }
}

/// <summary>Waits for the screen that is being taught to call <see cref="Trigger"/>; cancelling doesn't end that wait.</summary>
public class WaitCustomTrigger_FTUEStep : FTUEStep
{
    /// <summary>Whether the line also waits for a press anywhere, before or after the trigger.</summary>
    [Authored] bool waitsForPress;

    bool hasTriggered;

    public static void TriggerIfSection(FTUESectionId sectionId)
    {
        var tutorial = Service.Get<FTUEService>();
        if (tutorial.ActiveFTUE == sectionId) (tutorial.ActiveFTUESection?.ActiveStep as WaitCustomTrigger_FTUEStep)?.Trigger();
    }

    public void Trigger() => hasTriggered = true;

    /// <summary>Resets the trigger before looking for the target, so that one that comes meanwhile isn't lost.</summary>
    public override Task RunStep(CancellationToken cancellationToken)
    {
        hasTriggered = false;
        return base.RunStep(cancellationToken);
    }

    protected override async Task Run(CancellationToken cancellationToken)
    {
        if (waitsForPress) await WaitForPress(cancellationToken);
        await Wait.Until(() => hasTriggered, CancellationToken.None);
    }
}
