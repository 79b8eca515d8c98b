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
/// One step of a lesson: Ines says a line, the screen darkens around one thing, the hand points at it, and <see cref="Run"/> waits for
/// what the player is to do. One object serves every run of its section.
/// </summary>
public abstract class FTUEStep
{
    /// <summary>In seconds.</summary>
    const float LongestSearch = 1;

    [Authored] protected LocID dialogue = new();

    /// <summary>The line moves elsewhere by itself where it would cover what it speaks of.</summary>
    [Authored] protected PNL_FTUE_Dialogue.DialoguePoisition dialoguePosition;

    /// <summary>The <see cref="GUIDTag"/> of what stays bright.</summary>
    [Authored] protected string darkenatorTarget = "";

    /// <summary>Whether what sticks out of it stays bright too.</summary>
    [Authored] protected bool encapsulateDarkenatorTarget;

    [Authored] protected PNL_Darkenator.DarkenatorType darkenatorType;
    [Authored] protected FTUEHand.Gesture handGesture;

    /// <summary>In units of the world.</summary>
    [Authored] protected Vector2 handOffset;

    bool isSeeking;

    /// <summary>For the log.</summary>
    public virtual string Description => "";

    /// <summary>Whether its section has to be saved as soon as it is over.</summary>
    public virtual bool GrantsServerItems => false;

    /// <summary>The tags that it looks for.</summary>
    internal virtual IEnumerable<string> Targets => darkenatorTarget.Length > 0 ? [darkenatorTarget] : [];

    /// <summary>Whether it is the game's turn, and not the player's.</summary>
    internal virtual bool WaitsForGame => isSeeking;

    /// <summary>Whether what the player is to press doesn't answer just now.</summary>
    internal virtual bool IsOutOfReach => false;

    /// <summary>The back arrow, if that is what the player is to press. Escape does it too.</summary>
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
        // Whoever cancelled has tidied up, and another lesson may be on screen by now.
        if (cancellationToken.IsCancellationRequested) return;
        HidePanels();
        if (target != null) room.ToggleCharacterVisible(wasCharacterVisible);
    }

    /// <summary>The step ends when this does.</summary>
    protected abstract Task Run(CancellationToken cancellationToken);

    /// <summary>What stays bright. It is waited for while panels come and go, and a second longer.</summary>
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

    /// <summary>Whether the player pressed anywhere in this frame, or Space or Enter, and could see the lesson as they did.</summary>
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
