using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.UI;

namespace Veyra.Tutorial;

/// <summary>
/// A step of a lesson: Ines says a line, the screen darkens around one thing, the hand points at it, and <see cref="Run"/> waits for what
/// the player should do. The same object is used for every run of its section.
/// </summary>
public abstract class FTUEStep
{
    /// <summary>In seconds.</summary>
    const float LongestSearch = 1;

    [Authored] protected LocID dialogue = new();

    /// <summary>The line moves elsewhere if it would cover its subject.</summary>
    [Authored] protected PNL_FTUE_Dialogue.DialoguePoisition dialoguePosition;

    /// <summary>The <see cref="GUIDTag"/> of what stays bright.</summary>
    [Authored] protected string darkenatorTarget = "";

    /// <summary>Whether children that extend beyond it stay bright too.</summary>
    [Authored] protected bool encapsulateDarkenatorTarget;

    [Authored] protected PNL_Darkenator.DarkenatorType darkenatorType;
    [Authored] protected FTUEHand.Gesture handGesture;

    /// <summary>In world units.</summary>
    [Authored] protected Vector2 handOffset;

    bool isSeeking;

    /// <summary>For the log.</summary>
    public virtual string Description => "";

    /// <summary>Whether its section must be saved as soon as it is over.</summary>
    public virtual bool GrantsServerItems => false;

    /// <summary>The tags that it looks for.</summary>
    internal virtual IEnumerable<string> Targets => darkenatorTarget.Length > 0 ? [darkenatorTarget] : [];

    /// <summary>Whether it is waiting for the game, not for the player.</summary>
    internal virtual bool WaitsForGame => isSeeking;

    /// <summary>Whether the player can't currently press what it asks for.</summary>
    internal virtual bool IsOutOfReach => false;

    /// <summary>The back arrow, if that is what the player should press. Escape then does it too.</summary>
    internal virtual Button? WayBack => null;

    protected static FTUESectionId? CurrentFTUESection => Service.Get<IFTUEService>().ActiveFTUE;

    protected static UIPanelService Panels => Service.Get<UIPanelService>();

    protected static PNL_Darkenator Darkenator => Panels.GetPanel<PNL_Darkenator>(UIPanelIds.Darkenator);

    public virtual async Task RunStep(CancellationToken cancellationToken)
    {
        var room = Service.Get<IEnvironmentService>();
        ShowDialogue();
        bool wasCharacterVisible = room.GetCharacterVisible();
        isSeeking = true;
        var target = await GetDarkenatorTarget(darkenatorTarget);
        cancellationToken.ThrowIfCancellationRequested();
        isSeeking = false;
        if (target.OrNull()?.Rect is { } rect)
        {
            Darkenator.FocusRect(rect, darkenatorType, encapsulateDarkenatorTarget);
            var hand = Darkenator.HandFTUE;
            hand.ShowOnTarget(hand.TryFindTargetInChildren(rect.Object)?.Object.Rect ?? rect, handGesture, handOffset);
            Panels.Show(UIPanelIds.Darkenator);
            room.ToggleCharacterVisible(false);
        }
        await Run(cancellationToken);
        // Whoever cancelled it has cleaned up, and another lesson may already be on screen.
        if (cancellationToken.IsCancellationRequested) return;
        HidePanels();
        if (target != null) room.ToggleCharacterVisible(wasCharacterVisible);
    }

    /// <summary>The step ends when this does.</summary>
    protected abstract Task Run(CancellationToken cancellationToken);

    /// <summary>Finds what stays bright. It keeps looking while panels are animating, and for a second afterwards.</summary>
    protected virtual async Task<SceneObject?> GetDarkenatorTarget(string darkenatorId)
    {
        if (darkenatorId.Length == 0) return null;
        var found = GUIDTag.Find(darkenatorId);
        for (double since = Clock.UnscaledTime; found == null && Clock.UnscaledTime - since < LongestSearch;)
        {
            await Wait.NextFrame();
            found = GUIDTag.ForceFind(darkenatorId);
            if (Panels.PanelsAnimating) since = Clock.UnscaledTime;
        }
        if (found == null) EngineLog.Warning($"Unable to find darkenator target with guid: {darkenatorId}");
        return found;
    }

    protected void ShowDialogue()
    {
        if (dialogue != 0) PNL_FTUE_Dialogue.ShowDialogue(dialogue, dialoguePosition);
    }

    /// <summary>Whether the player clicked anywhere in this frame, or pressed Space or Enter, while the lesson was visible.</summary>
    protected static bool WasPressedAnywhere() => !Service.Get<FTUEService>().StandsAside
        && ModalPanel.Top is not { IsAlert: true } && !Service.Get<ILoadingTransitionService>().IsCovering
        && (Input.WasPointerPressed() || Input.TakePress(Key.Space) || Input.TakePress(Key.Enter));

    protected static async Task WaitForPress(CancellationToken cancel)
    {
        do await Wait.NextFrame(cancel);
        while (!WasPressedAnywhere());
    }

    internal static void HidePanels()
    {
        Panels.Hide(UIPanelIds.Darkenator);
        Panels.Hide(UIPanelIds.FTUEDialogue);
    }
}
