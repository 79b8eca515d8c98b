using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using static Veyra.Core.PrimaryFTUESectionId;

namespace Veyra.UI;

/// <summary>The jury confers, and its meter moves. A tap cuts short the pause after that.</summary>
public sealed class CourtCaseFlowScreeenHandler : NarrativeScreenHandler<CourtCaseFlowNode>
{
    public enum AnimState
    {
        None = 0, JuryStatusIntroAnim = 1, JuryStatusAnimShowConfidenceChange = 2, JuryStatusAnimLingerOnConfidenceChangeResults = 3,
        JuryStatusAnimExit = 4,
    }

    const string ExitParameter = "Exit", ThumbParameter = "ShowThumbPulse";

    [Authored] Animator animator = null!, positiveThumbAnimator = null!, negativeThumbAnimator = null!;
    [Authored] Slider juryConfidenceSliderGoodRef = null!, juryConfidenceSliderBadRef = null!;
    [Authored] SceneObject juryStatusPositiveHierarchyRef = null!, juryStatusNegativeHierarchyRef = null!;
    [Authored] JuryBox jury = null!;

    /// <summary>Seconds.</summary>
    [Authored] float confidenceBarTransitionTime = 0.5f, lingerTimeForJuryStatusScreen = 1.5f;

    readonly FirstSceneSteps persuasions = new(b_FirstJuryPersuasion, b_SecondJuryPersuasion);
    EnumDirectedStateMachine<AnimState> stateMachine = null!;
    float startingValue, finalValue;
    bool isHurried;

    public override int Order => 13;
    public override bool KeepsStage => true;
    public override bool IsReadyToMoveOn => CurrentState == AnimState.None;

    public AnimState CurrentState => stateMachine.CurrentEnumState;

    bool IsJuryConfidenceBoosted => HandledNode!.juryFavourabilityChange > 0;
    Animator Thumb => IsJuryConfidenceBoosted ? positiveThumbAnimator : negativeThumbAnimator;

    public override bool CanEnterScreenHandler(NarrativeNodeBase node, List<NarrativeNodeBase> batch) =>
        node is CourtCaseFlowNode { FlowTypeForThisNode: CourtCaseFlowNode.FlowType.UpdateJury };

    public override void UpdateHandler()
    {
        isHurried |= StoryTap.Take();
        stateMachine.Update();
    }

    public override void ExitHandler() => stateMachine.ChangeState(AnimState.None);

    /// <param name="value">From 0 to 1. Both bars grow from the middle.</param>
    public void SetJuryConfidenceBar(float value)
    {
        juryConfidenceSliderGoodRef.Value = Math.Clamp(2 * value - 1, 0, 1);
        juryConfidenceSliderBadRef.Value = Math.Clamp(1 - 2 * value, 0, 1);
        jury.Show(value);
    }

    public void AnimEvent_JuryBeginDiscussion() => EventManager.Fire("JuryBeginDiscussion", this);

    public void AnimEvent_JuryConfidenceShown() =>
        EventManager.Fire(IsJuryConfidenceBoosted ? "JuryConfidenceIncreased" : "JuryConfidenceReduced", this);

    public void AnimEvent_StatusChangeAnimFinished() => stateMachine.ChangeState(AnimState.JuryStatusAnimShowConfidenceChange);

    public void AnimEvent_ScreenOffAnimFinished() => stateMachine.ChangeState(AnimState.None);

    protected override void OnInitialise()
    {
        this.Require(animator);
        this.Require(juryConfidenceSliderGoodRef);
        this.Require(juryConfidenceSliderBadRef);
        this.Require(juryStatusPositiveHierarchyRef);
        this.Require(juryStatusNegativeHierarchyRef);
        this.Require(positiveThumbAnimator);
        this.Require(negativeThumbAnimator);
        stateMachine = new(AnimState.None, new Dictionary<AnimState, SimpleState>
        {
            [AnimState.None] = new(),
            [AnimState.JuryStatusIntroAnim] = new(exit: _ => EventManager.Fire("JuryEndDiscussion", this)),
            [AnimState.JuryStatusAnimShowConfidenceChange] = new(_ => StartMeter(), MoveMeter, _ => StopMeter()),
            [AnimState.JuryStatusAnimLingerOnConfidenceChangeResults] = new(update: Linger),
            [AnimState.JuryStatusAnimExit] = new(_ => Leave()),
        });
    }

    protected override void SetNode(CourtCaseFlowNode node)
    {
        startingValue = Math.Clamp(PlayerStory.Branch.JuryConfidence / 100, 0, 1);
        (finalValue, isHurried) = (node.NewJuryConfidenceRange / 100, false);
        juryStatusPositiveHierarchyRef.SetActive(IsJuryConfidenceBoosted);
        juryStatusNegativeHierarchyRef.SetActive(!IsJuryConfidenceBoosted);
        jury.Seat(NarrativeController.CurrentDialogueScene!.GraphName);
        SetJuryConfidenceBar(startingValue);
        animator.SetBool(ExitParameter, false);
        stateMachine.ChangeState(AnimState.JuryStatusIntroAnim);
        persuasions.TellNext();
    }

    void StartMeter()
    {
        Thumb.SetBool(ThumbParameter, true);
        EventManager.Fire(MeterCue, this);
    }

    string MeterCue => IsJuryConfidenceBoosted ? "JuryMeterIncrease" : "JuryMeterDecrease";

    void MoveMeter(SimpleStateMachine machine)
    {
        float share = Math.Min(1, machine.TimeSpentInCurrentState / confidenceBarTransitionTime);
        SetJuryConfidenceBar(float.Lerp(startingValue, finalValue, share));
        if (share >= 1) stateMachine.ChangeState(AnimState.JuryStatusAnimLingerOnConfidenceChangeResults);
    }

    void StopMeter() => EventManager.Fire(this, new JuryMeterChangeCompleteEvent { NewValue = finalValue });

    void Linger(SimpleStateMachine machine)
    {
        if (Service.Get<IFTUEService>().FTUEActive) return;     // it may be about the jury
        if (isHurried || machine.TimeSpentInCurrentState > lingerTimeForJuryStatusScreen)
            stateMachine.ChangeState(AnimState.JuryStatusAnimExit);
    }

    void Leave()
    {
        animator.SetBool(ExitParameter, true);
        Thumb.SetBool(ThumbParameter, false);
    }
}

/// <summary>The jurors. As the meter rises, they are won over one by one.</summary>
public sealed class JuryBox : Component
{
    public sealed class Faces
    {
        public Sprite doubting = null!, convinced = null!;
    }

    /// <summary>A cast member who takes a juror's seat in some scenes.</summary>
    public sealed class Guest
    {
        public string[] scenes = [];
        public Image seat = null!;
        public Faces faces = new();
    }

    public sealed class Juror
    {
        public Image seat = null!;
        public Faces faces = new();
    }

    /// <summary>In the order in which they are won over.</summary>
    [Authored] Juror[] jurors = [];

    [Authored] Guest[] guests = [];

    Guest? guest;
    int convinced = -1;

    public void Seat(string scene) => (guest, convinced) = (Array.Find(guests, one => one.scenes.Contains(scene)), -1);

    public void Show(float confidence)
    {
        int count = (int)MathF.Round(confidence * jurors.Length);
        if (count == convinced) return;
        foreach (var (i, juror) in jurors.Index())
        {
            var faces = guest?.seat == juror.seat ? guest.faces : juror.faces;
            juror.seat.Sprite = i < count ? faces.convinced : faces.doubting;
            if (convinced >= 0 && i < count != i < convinced) juror.seat.GetComponent<Animator>()!.SetTrigger("Turn");
        }
        convinced = count;
    }
}
