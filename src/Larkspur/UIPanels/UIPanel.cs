using Engine;
using Larkspur.GameFramework;

namespace Larkspur.UIPanels;

/// <summary>
/// Base of every screen and popup. The panel service makes, shows and hides it; subclasses override the hooks, which run as it
/// comes and goes.
/// </summary>
public partial class UIPanel : Component
{
    /// <summary>What a popup is closed with; its buttons may give any other word.</summary>
    public const string PopupResult_Confirm = "Confirm", PopupResult_Cancel = "Cancel";

    [Authored] PanelID panelId;
    [Authored] List<PanelTag> panelTags = [];

    /// <summary>Stays when the service shows another panel alone.</summary>
    [Authored] bool ignoreAutoHide;

    [Authored] UICanvasSettings? customCanvas;

    /// <summary>Gives it a canvas that no other panel is on, at <see cref="sortingOrder"/>.</summary>
    [Authored] bool useOwnCanvas;

    [Authored] int sortingOrder;
    [Authored] bool disableInputDuringTurnOnTransitions = true;
    [Authored] bool disableInputDuringTurnOffTransitions = true;

    /// <summary>Lets it be shown while other services still start.</summary>
    [Authored] bool initialiseImmediately;

    public AuthoredEvent OnPanelShown = new(), OnPanelHidden = new(), OnPanelOff = new();

    public PanelID PanelId { get => panelId; internal set => panelId = value; }
    public IReadOnlyList<PanelTag> PanelTags => panelTags;
    public bool IgnoreAutoHide => ignoreAutoHide;
    public UICanvasSettings? CustomCanvas => customCanvas;
    public bool UseOwnCanvas => useOwnCanvas;
    public bool InitialiseImmediately => initialiseImmediately;
    public int SortingOrder => sortingOrder;

    /// <summary>While set, showing and hiding it does nothing at all.</summary>
    [NotAuthored] public bool Locked { get; set; }

    public UIPanelService UIPanelService => Service.Get<UIPanelService>();

    public bool HasTag(PanelTag _tag)
    {
        foreach (var tag in panelTags)
            if (tag == _tag) return true;
        return false;
    }

    public bool HasTag(PanelTag[] _tags) => Array.Exists(_tags, HasTag);

    /// <summary>Lets its controls answer, or not; panels that never block input have no such switch.</summary>
    public void SetInteractable(bool _interactable)
    {
        if (panelCanvasGroup != null) panelCanvasGroup.Interactable = _interactable;
    }

    /// <summary>Once, while the panel is still switched off.</summary>
    protected virtual void OnInit() { }

    /// <summary>It is switched on and about to appear.</summary>
    protected virtual void OnTurnOn() { }

    /// <summary>It has appeared, and answers to the player.</summary>
    protected virtual void OnShown() { }

    /// <summary>It is about to disappear.</summary>
    protected virtual void OnTurnOff() { }

    /// <summary>It has disappeared and is switched off.</summary>
    protected virtual void OnHidden() { }

    /// <summary>Somebody showed it, even if it was there already.</summary>
    protected virtual void OnShowCalled() { }

    /// <summary>Somebody hid it, even if it was gone already.</summary>
    protected virtual void OnHideCalled() { }

    public const string PanelOffState = "Off", PanelTurningOnState = "TurningOn", PanelOnState = "On", PanelTurningOffState = "TurningOff";

    StateMachine? panelStateMachine;
    IPanelAnimationHandler? animationHandler;
    CanvasGroup? panelCanvasGroup;
    Pledge? waitClosedCompletionSource;

    /// <summary>Counts the times it was turned on or off, so that an animation that was overtaken changes nothing more.</summary>
    int turns;

    /// <summary>None before it is first shown or hidden.</summary>
    public string? CurrentState => panelStateMachine?.CurrentState?.Name;

    public bool IsPanelClosed => CurrentState is null or PanelOffState;

    public bool IsAnimating => Object.ActiveInHierarchy && CurrentState is PanelTurningOnState or PanelTurningOffState;

    /// <summary>Sets the panel up, once. An override calls its base first.</summary>
    protected internal virtual void Init()
    {
        if (disableInputDuringTurnOnTransitions || disableInputDuringTurnOffTransitions)
            panelCanvasGroup = GetComponent<CanvasGroup>() ?? Object.AddComponent<CanvasGroup>();
        animationHandler = GetComponent<IPanelAnimationHandler>();
        if (animationHandler is null && GetComponent<Animator>() is { } animator)
            animationHandler = new EngineAnimation_PanelAnimationHandler(animator);

        panelStateMachine = new StateMachine(PanelId.ToString())
            .AddState(new State(PanelOffState, (_, _) => EnterOff()))
            .AddState(new State(PanelTurningOnState, (_, _) => EnterTurningOn().Forget()))
            .AddState(new State(PanelOnState, (_, _) => EnterOn()))
            .AddState(new State(PanelTurningOffState, (_, _) => EnterTurningOff().Forget()))
            .AddTransition(PanelOffState, PanelTurningOnState, name: "Turning Panel On")
            .AddTransition(PanelTurningOnState, PanelOnState, name: "Panel Turned On")
            .AddTransition(PanelOnState, PanelTurningOffState, name: "Panel Turning Off")
            .AddTransition(PanelOnState, PanelTurningOnState, name: "Panel Turning On")
            .AddTransition(PanelTurningOffState, PanelOffState, name: "Panel Turned Off")
            .AddTransition(PanelTurningOffState, PanelOnState, name: "Panel Turning On Fro Being Turned Off")
            .AddTransition(PanelTurningOffState, PanelTurningOnState, name: "Panel Turning On From Turning Off")
            .AddTransition(PanelTurningOnState, PanelTurningOffState, name: "Panel Immediately Turning Off")
            .AddTransition(PanelTurningOnState, PanelTurningOnState, name: "Panel Immediately Turn On Again")
            .AddTransition(PanelTurningOffState, PanelTurningOffState, name: "Panel Immediately Turn Off Again")
            .AddTransition(PanelOnState, PanelOffState, name: "Immediate Full Turn Off")
            .AddTransition(PanelOffState, PanelOnState, name: "Immediate Full Turn On");
        OnInit();
    }

    internal void Show()
    {
        if (Locked) return;
        if (panelStateMachine is null)
            throw new InvalidOperationException($"{Name} panel has not been initialised yet, try enabling 'initialiseImmediately'");
        panelStateMachine.ChangeState(PanelTurningOnState);
        OnPanelShown.Invoke();
        OnShowCalled();
    }

    /// <param name="_closeResult">What whoever asked for the popup on screen gets to know.</param>
    internal void Hide(string _closeResult = PopupResult_Cancel)
    {
        if (Locked) return;
        if (Object.ActiveSelf && CurrentState is not (PanelTurningOffState or PanelOffState))
        {
            panelStateMachine?.ChangeState(PanelTurningOffState);
            OnPanelHidden.Invoke();
            visiblePopupSettings.PopupCompletionSource?.Keep(_closeResult);
            visiblePopupSettings.PopupCompletionSource = null;
        }
        OnHideCalled();
    }

    async Task EnterTurningOn()
    {
        int turn = ++turns;
        Object.SetActive(true);
        if (disableInputDuringTurnOnTransitions) SetInteractable(false);
        OnTurnOn();
        if (animationHandler != null) await animationHandler.TurnOn();
        if (turn == turns && !IsDestroyed) panelStateMachine!.ChangeState(PanelOnState);
    }

    void EnterOn()
    {
        if (disableInputDuringTurnOnTransitions) SetInteractable(true);
        OnShown();
    }

    async Task EnterTurningOff()
    {
        int turn = ++turns;
        if (disableInputDuringTurnOffTransitions) SetInteractable(false);
        OnTurnOff();
        if (animationHandler != null) await animationHandler.TurnOff();
        if (turn == turns && !IsDestroyed) panelStateMachine!.ChangeState(PanelOffState);
    }

    void EnterOff()
    {
        SetInteractable(true);
        Object.SetActive(false);
        OnHidden();
        OnPanelOff.Invoke();
        waitClosedCompletionSource?.Keep();
        waitClosedCompletionSource = null;
    }

    /// <summary>Ends when the panel is off. A later call cancels the wait of an earlier one.</summary>
    public Task WaitClosed()
    {
        if (IsPanelClosed) return Task.CompletedTask;
        waitClosedCompletionSource?.Cancel();
        waitClosedCompletionSource = new();
        return waitClosedCompletionSource.Task;
    }

    /// <summary>Whoever waits for a panel that is gone gets the answer of one that was closed.</summary>
    protected override void OnDestroy()
    {
        waitClosedCompletionSource?.Keep();
        visiblePopupSettings.PopupCompletionSource?.Keep(PopupResult_Cancel);
        foreach (var request in QueuedPopupSettings) request.PopupCompletionSource?.Keep(PopupResult_Cancel);
    }
}
