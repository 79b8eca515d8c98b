using Engine;
using Larkspur.GameFramework;

namespace Larkspur.UIPanels;

/// <summary>
/// The base of all screens and popups. The panel service creates, shows and hides a panel; subclasses override the hooks that run
/// when it appears and disappears.
/// </summary>
public partial class UIPanel : Component
{
    /// <summary>The usual results of a popup; its buttons can return any other text.</summary>
    public const string PopupResult_Confirm = "Confirm", PopupResult_Cancel = "Cancel";

    [Authored] PanelID panelId;
    [Authored] List<PanelTag> panelTags = [];

    /// <summary>Stays on screen when the service shows another panel alone.</summary>
    [Authored] bool ignoreAutoHide;

    [Authored] UICanvasSettings? customCanvas;

    /// <summary>Gives the panel a canvas of its own, at <see cref="sortingOrder"/>.</summary>
    [Authored] bool useOwnCanvas;

    [Authored] int sortingOrder;
    [Authored] bool disableInputDuringTurnOnTransitions = true;
    [Authored] bool disableInputDuringTurnOffTransitions = true;

    /// <summary>Allows it to be shown while other services are still starting.</summary>
    [Authored] bool initialiseImmediately;

    public AuthoredEvent OnPanelShown = new(), OnPanelHidden = new(), OnPanelOff = new();

    public PanelID PanelId { get => panelId; internal set => panelId = value; }
    public IReadOnlyList<PanelTag> PanelTags => panelTags;
    public bool IgnoreAutoHide => ignoreAutoHide;
    public UICanvasSettings? CustomCanvas => customCanvas;
    public bool UseOwnCanvas => useOwnCanvas;
    public bool InitialiseImmediately => initialiseImmediately;
    public int SortingOrder => sortingOrder;

    /// <summary>While set, calls to show or hide the panel do nothing.</summary>
    [NotAuthored] public bool Locked { get; set; }

    public UIPanelService UIPanelService => Service.Get<UIPanelService>();

    public bool HasTag(PanelTag _tag)
    {
        foreach (var tag in panelTags)
            if (tag == _tag) return true;
        return false;
    }

    public bool HasTag(PanelTag[] _tags) => Array.Exists(_tags, HasTag);

    /// <summary>Enables or disables the panel's controls. Has no effect on panels that never block input.</summary>
    public void SetInteractable(bool _interactable)
    {
        if (panelCanvasGroup != null) panelCanvasGroup.Interactable = _interactable;
    }

    /// <summary>Runs once, while the panel is still inactive.</summary>
    protected virtual void OnInit() { }

    /// <summary>The panel is active and about to appear.</summary>
    protected virtual void OnTurnOn() { }

    /// <summary>The panel has appeared and accepts input.</summary>
    protected virtual void OnShown() { }

    /// <summary>The panel is about to disappear.</summary>
    protected virtual void OnTurnOff() { }

    /// <summary>The panel has disappeared and is inactive.</summary>
    protected virtual void OnHidden() { }

    /// <summary>Runs whenever the panel is shown, even if it already was.</summary>
    protected virtual void OnShowCalled() { }

    /// <summary>Runs whenever the panel is hidden, even if it already was.</summary>
    protected virtual void OnHideCalled() { }

    public const string PanelOffState = "Off", PanelTurningOnState = "TurningOn", PanelOnState = "On", PanelTurningOffState = "TurningOff";

    StateMachine? panelStateMachine;
    IPanelAnimationHandler? animationHandler;
    CanvasGroup? panelCanvasGroup;
    Pledge? waitClosedCompletionSource;

    /// <summary>Counts how often the panel was turned on or off, so that an outdated animation can't change its state.</summary>
    int turns;

    /// <summary>Null until the panel is first shown or hidden.</summary>
    public string? CurrentState => panelStateMachine?.CurrentState?.Name;

    public bool IsPanelClosed => CurrentState is null or PanelOffState;

    public bool IsAnimating => Object.ActiveInHierarchy && CurrentState is PanelTurningOnState or PanelTurningOffState;

    /// <summary>Sets up the panel, once. Overrides must call the base method first.</summary>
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

    /// <param name="_closeResult">The result for whoever requested the popup on screen.</param>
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

    /// <summary>Completes when the panel is off. A later call cancels the task of an earlier one.</summary>
    public Task WaitClosed()
    {
        if (IsPanelClosed) return Task.CompletedTask;
        waitClosedCompletionSource?.Cancel();
        waitClosedCompletionSource = new();
        return waitClosedCompletionSource.Task;
    }

    /// <summary>Anyone who is waiting for a destroyed panel gets the same result as for a closed one.</summary>
    protected override void OnDestroy()
    {
        waitClosedCompletionSource?.Keep();
        visiblePopupSettings.PopupCompletionSource?.Keep(PopupResult_Cancel);
        foreach (var request in QueuedPopupSettings) request.PopupCompletionSource?.Keep(PopupResult_Cancel);
    }
}
