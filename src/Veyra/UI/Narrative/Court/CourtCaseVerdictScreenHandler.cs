using Larkspur.Events;
using Veyra.Core;
using Veyra.Events;
using Veyra.StoryScenes;

namespace Veyra.UI;

public sealed class CourtCaseVerdictScreenHandler : NarrativeScreenHandler<CourtCaseFlowNode>
{
    [Authored] VerdictHandler innocentHandler = null!, guiltyHandler = null!, gavelOnlyHandler = null!;

    readonly FirstSceneSteps firstBlow = new(PrimaryFTUESectionId.b_GavelBlow);
    bool isReadyToAdvanceFromScreen;

    public override int Order => 14;
    public override bool KeepsStage => true;
    public override bool IsReadyToMoveOn => isReadyToAdvanceFromScreen;

    public override bool CanEnterScreenHandler(NarrativeNodeBase node, List<NarrativeNodeBase> batch) =>
        node is CourtCaseFlowNode { FlowTypeForThisNode: CourtCaseFlowNode.FlowType.ShowVerdict };

    public override void ExitHandler()
    {
        innocentHandler.Hide();
        guiltyHandler.Hide();
        gavelOnlyHandler.Hide();
    }

    protected override void OnInitialise()
    {
        this.Require(innocentHandler);
        this.Require(guiltyHandler);
        this.Require(gavelOnlyHandler);
        ExitHandler();
    }

    protected override void SetNode(CourtCaseFlowNode node)
    {
        ExitHandler();
        isReadyToAdvanceFromScreen = false;
        var screen = node.useGavelOnlyAnimation ? gavelOnlyHandler
            : node.VerdictResult == CourtCaseFlowNode.VerdictResultType.Guilty ? guiltyHandler : innocentHandler;
        screen.Show(() => isReadyToAdvanceFromScreen = true);
        if (!node.useGavelOnlyAnimation) return;
        screen.GoNext();
        firstBlow.TellNext();
    }
}

/// <summary>The gavel comes down, and perhaps a stamp after it.</summary>
public sealed class VerdictHandler : Component
{
    public enum VerdictScreenState { IntroAnim = 0, AwaitingPlayerInput = 1, Exitting = 2 }

    const string ExitParameter = "Exit", OffState = "OffIdle";

    [Authored] Animator animator = null!;

    /// <summary>The verdict on the stamp, for its fanfare.</summary>
    [Authored] CourtCaseFlowNode.VerdictResultType verdict;

    Action? onCompleted;

    [NotAuthored] public VerdictScreenState CurrentScreenState { get; private set; }

    public void Show(Action whenCompleted)
    {
        Object.SetActive(true);
        (onCompleted, CurrentScreenState) = (whenCompleted, VerdictScreenState.IntroAnim);
    }

    /// <summary>Leaves as soon as the gavel has fallen.</summary>
    public void GoNext()
    {
        CurrentScreenState = VerdictScreenState.Exitting;
        animator.SetBool(ExitParameter, true);
    }

    public void Hide() => Object.SetActive(false);

    public void UI_OnNextButtonClicked()
    {
        if (CurrentScreenState == VerdictScreenState.AwaitingPlayerInput) GoNext();
    }

    public void AnimEvent_GavelSlam() => EventManager.Fire("CourtCaseVerdictGavelSlam", this);

    public void AnimEvent_Stamped() => EventManager.Fire(this, new CourtCaseVerdictEvent { Verdict = verdict.ToString() });

    protected override void Awake() => this.Require(animator);

    protected override void Update()
    {
        var state = animator.CurrentState;
        if (CurrentScreenState == VerdictScreenState.IntroAnim && state.NormalisedTime >= 1)
            CurrentScreenState = VerdictScreenState.AwaitingPlayerInput;
        if (StoryTap.Take()) UI_OnNextButtonClicked();
        if (CurrentScreenState != VerdictScreenState.Exitting || !state.IsName(OffState)) return;
        onCompleted?.Invoke();
        onCompleted = null;
    }
}
