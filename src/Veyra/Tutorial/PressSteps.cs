using Veyra.Core;
using Veyra.Server;

namespace Veyra.Tutorial;

// Steps that wait for the player to press something.

/// <summary>Waits for a click on the target's button. It also ends when the button goes away.</summary>
public class WaitClickButton_FTUEStep : FTUEStep
{
    const string StepName = nameof(WaitClickButton_FTUEStep);
    const int MostInactiveFrames = 3;

    /// <summary>Whether the lesson can continue if there is no such button, or if a screen says so.</summary>
    [Authored] protected bool allowSkip;

    protected Button? targetButton;
    protected bool buttonClicked;

    internal override bool IsOutOfReach => targetButton is { IsInteractable: false };

    public void SkipStep() => buttonClicked = allowSkip
        ? true
        : throw new InvalidOperationException($"Unable to skip FTUE step {StepName} for FTUE section: {CurrentFTUESection}");

    /// <summary>Clicks for the player.</summary>
    public async Task Continue()
    {
        await Wait.Until(() => targetButton != null);
        targetButton!.Click();
    }

    public override Task RunStep(CancellationToken cancellationToken)
    {
        (buttonClicked, targetButton) = (false, null);
        return base.RunStep(cancellationToken);
    }

    protected override async Task Run(CancellationToken cancellationToken)
    {
        var target = await GetDarkenatorTarget(darkenatorTarget);
        targetButton = target.OrNull()?.GetComponent<Button>();
        if (targetButton is not { } button)
        {
            if (allowSkip) return;
            throw new InvalidOperationException(target == null
                ? $"Unable to find darkenator target with guid ({darkenatorTarget}) for FTUE step {StepName} "
                    + $"for FTUE section: {CurrentFTUESection}"
                : $"{StepName} requires a darkenator target with a Button component");
        }
        using var listening = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken);
        var click = button.WaitClick(listening.Token);      // also ends with the button or the lesson
        for (int inactiveFrames = 0; !click.IsCompleted && !buttonClicked && inactiveFrames < MostInactiveFrames;)
        {
            inactiveFrames = button.Object.ActiveInHierarchy ? 0 : inactiveFrames + 1;
            await Wait.NextFrame(CancellationToken.None);
        }
        listening.Cancel();
    }
}

/// <summary>Waits for a click on any button within the target.</summary>
public class WaitClickAnyButton_FTUEStep : FTUEStep
{
    protected Button[]? targetButtons;

    /// <summary>Clicks the first for the player.</summary>
    public async Task Continue()
    {
        await Wait.Until(() => targetButtons != null);
        targetButtons!.FirstOrDefault()?.Click();
    }

    protected override async Task Run(CancellationToken cancellationToken)
    {
        var target = (await GetDarkenatorTarget(darkenatorTarget)).OrNull()
            ?? throw new InvalidOperationException("Unable to find darkenator target for FTUE step WaitClickButton_FTUEStep");
        targetButtons = [.. target.GetComponentsInChildren<Button>()];
        if (targetButtons.Length == 0)
            throw new InvalidOperationException(
                "WaitClickButton_FTUEStep requries a darkenator target with at least one Button component in its children");
        using var listening = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken);
        try { await await Task.WhenAny(targetButtons.Select(button => button.WaitClick(listening.Token))); }
        finally { listening.Cancel(); }
    }
}

/// <summary>Waits for a press anywhere. Players who haven't won a level yet get a hint after a while.</summary>
public class WaitTap_FTUEStep : FTUEStep
{
    [Authored] bool showDarkenatorIfNoTarget = true;

    /// <summary>In seconds.</summary>
    [Authored] float timeToShowTapTarget = 3;

    protected virtual bool ShowDarkenatorOnDialogueIfNoTarget => showDarkenatorIfNoTarget;

    protected override async Task<SceneObject?> GetDarkenatorTarget(string darkenatorId)
    {
        var found = await base.GetDarkenatorTarget(darkenatorId);
        if (found != null || !ShowDarkenatorOnDialogueIfNoTarget || PNL_FTUE_Dialogue.ActiveDialogueBox is not { } box) return found;
        if (darkenatorType != PNL_Darkenator.DarkenatorType.Invisible) darkenatorType = PNL_Darkenator.DarkenatorType.FullCover;
        return box.Container;
    }

    protected override async Task Run(CancellationToken cancellationToken)
    {
        bool needsHint = ServerService.User.CoreData.Match3Level <= 1;
        double start = Clock.Time;
        do
        {
            if (needsHint && Clock.Time - start > timeToShowTapTarget)
            {
                needsHint = false;
                ShowHint();
            }
            await Wait.NextFrame(cancellationToken);
        }
        while (!WasPressedAnywhere());
    }

    /// <summary>A hand that is already pointing at something stays there.</summary>
    void ShowHint()
    {
        Darkenator.SetPressToSkipUIActive(true);
        if (handGesture != FTUEHand.Gesture.None) return;
        Darkenator.HandFTUE.ShowOnTarget(Rectangle.Around(Camera.Main!.WorldBounds.Center, default), FTUEHand.Gesture.Tap);
    }
}

/// <summary>The hand taps on one target after another, until the player presses anywhere.</summary>
public sealed class MultipleHandTargets_FTUEStep : FTUEStep
{
    const int MillisecondsBetweenTaps = 200;

    public string[] ExtraDarkenatorTargets = [];

    internal override IEnumerable<string> Targets => ExtraDarkenatorTargets.Prepend(darkenatorTarget);

    public override async Task RunStep(CancellationToken cancellationToken)
    {
        ShowDialogue();
        List<RectTransform> targets = [];
        foreach (string tag in Targets)
        {
            var found = await GetDarkenatorTarget(tag);
            targets.Add(found.OrNull()?.Rect ?? throw new InvalidOperationException($"Unable to find darkenator target with guid ({tag})"));
        }
        cancellationToken.ThrowIfCancellationRequested();
        Darkenator.FocusRect(targets[0], darkenatorType, encapsulateChildren: false);
        Panels.Show(UIPanelIds.Darkenator);
        using var tapping = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken);
        Darkenator.HandFTUE.ShowTapGestureAcrossMultipleTargets(targets, MillisecondsBetweenTaps, tapping.Token).Forget();
        await Run(cancellationToken);
        tapping.Cancel();
        HidePanels();
    }

    protected override Task Run(CancellationToken cancellationToken) => WaitForPress(cancellationToken);
}
