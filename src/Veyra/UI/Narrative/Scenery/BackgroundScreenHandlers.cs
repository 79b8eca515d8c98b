using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.EnvironmentCustomisation;
using Veyra.StoryScenes;
using static Veyra.StoryScenes.ScreenEffectNode;

namespace Veyra.UI;

/// <summary>Changes the place behind a scene, and fades it to black and back.</summary>
public sealed class NarrativeBackgroundScreenHandler : NarrativeScreenHandlerBase
{
    /// <summary>Outside this handler's object, as the darkness outlasts its batch.</summary>
    [Authored] Image fadeoutTransitionImgRef = null!;

    [Authored] SceneObject night = null!;

    Task loading = Task.CompletedTask;
    Tween fading;

    public override int Order => 1;
    public override bool KeepsStage => true;
    public override Type[] NodeTypesToHandle => [typeof(SetBackgroundEnvironmentNode), typeof(ScreenEffectNode)];
    public override bool IsReadyToMoveOn => loading.IsCompleted && !fading.IsActive;

    public override void Initialise(NarrativeController narrativeController) => this.Require(fadeoutTransitionImgRef);

    public override void OnNewNarrativeDialogueStarted()
    {
        SetDarkness(0);
        night.SetActive(false);
    }

    public override void OnNarrativeRestoredFromState()
    {
        var controller = NarrativeController.Instance;
        SetDarkness(controller.CurrentNarrativeStateInfo.CurrentScreenEffect == ScreenEffect.FadeToBlack ? 1 : 0);
        var latestFirst = Enumerable.Range(0, controller.NumberOfNodeSequencesCompleted).SelectMany(controller.GetPreviousNodesBatch);
        night.SetActive(latestFirst.OfType<SetBackgroundEnvironmentNode>().FirstOrDefault() is { isNight: true });
    }

    public override void StartHandler()
    {
        foreach (var node in NodesToResolve)
        {
            if (node is ScreenEffectNode effect) SetScreenEffectNode(effect);
            else if (node is SetBackgroundEnvironmentNode place) (loading = SetEnvironmentNode(place)).Forget();
        }
    }

    public override void UpdateHandler()
    {
        if (fading.IsActive && StoryTap.Take()) fading.Complete();
    }

    public override void ExitHandler() => fading.Complete();

    async Task SetEnvironmentNode(SetBackgroundEnvironmentNode node)
    {
        if (NarrativeController.Instance.EnvironmentsDatabase.GetEnvironmentData(node.environmentId) is null)
        {
            EngineLog.Error($"No environment found in database with id: {node.environmentId}");
            return;
        }
        night.SetActive(node.isNight);
        var environments = Service.Get<IEnvironmentService>();
        environments.ClearAllEnvironments(node.environmentId);
        await environments.ShowEnvironmentAsync(node.environmentId, showCharacter: false);
    }

    void SetScreenEffectNode(ScreenEffectNode node)
    {
        fading.Kill();
        float end = node.screenEffect == ScreenEffect.FadeToBlack ? 1 : 0;
        SetDarkness(node.screenEffectDuration > 0 ? 1 - end : end);
        if (node.screenEffectDuration <= 0) return;
        fading = Tween.To(() => 1 - end, SetDarkness, end, node.screenEffectDuration).WithEase(Ease.InQuad).WithOwner(this);
    }

    void SetDarkness(float opacity)
    {
        fadeoutTransitionImgRef.Color.a = opacity;
        fadeoutTransitionImgRef.Object.SetActive(opacity > 0);
    }
}

/// <summary>Puts a dream effect over the scene, and removes it again.</summary>
public sealed class DreamSequenceScreenHandler : NarrativeScreenHandler<DreamSequenceNode>
{
    /// <summary>Outside this handler's object, as a dream outlasts its batch.</summary>
    [Authored] SceneObject dreamDistortionHierarchyObj = null!;

    [Authored] Animator animator = null!;

    bool isReadyToMoveOn;

    public override int Order => 0;
    public override bool IsReadyToMoveOn => isReadyToMoveOn;

    public override void OnNewNarrativeDialogueStarted() => dreamDistortionHierarchyObj.SetActive(false);

    public void AnimEvent_OnDreamIntroFinished() => isReadyToMoveOn = true;

    public void AnimEvent_OnDreamOutroFinished()
    {
        dreamDistortionHierarchyObj.SetActive(false);
        isReadyToMoveOn = true;
    }

    protected override void OnInitialise()
    {
        this.Require(dreamDistortionHierarchyObj);
        this.Require(animator);
    }

    protected override void SetNode(DreamSequenceNode node)
    {
        bool ends = node.DreamSequenceFlowType == DreamSequenceNode.DreamSequenceFlow.EndDream;
        // If the dream is already on or off as wanted, no clip plays that could report its end.
        isReadyToMoveOn = ends != dreamDistortionHierarchyObj.ActiveSelf;
        if (isReadyToMoveOn) return;
        dreamDistortionHierarchyObj.SetActive(true);
        animator.SetBool("ToggleOff", ends);
        Audio.Play(ends ? "Dream_End" : "Dream_Begin");
    }
}

/// <summary>On the dream's overlay: makes the picture waver as the dream begins, and reports when its clips end.</summary>
public sealed class DreamSequenceAnimationHandler : BaseBehaviour
{
    const float FullDistortion = 0.2f;

    [Authored] DreamSequenceScreenHandler dreamSequenceScreenHandler = null!;
    [Authored] Image distortionImg = null!;

    /// <summary>Seconds.</summary>
    [Authored] float distortionFadeDuration = 5;

    Tween distortionTween;

    public void AnimEvent_OnDreamIntroFinished() => dreamSequenceScreenHandler.AnimEvent_OnDreamIntroFinished();

    public void AnimEvent_OnDreamOutroFinished() => dreamSequenceScreenHandler.AnimEvent_OnDreamOutroFinished();

    protected override void OnEnable()
    {
        Distort(FullDistortion);
        distortionTween = Tween.To(() => FullDistortion, Distort, 0f, distortionFadeDuration).WithOwner(this);
    }

    protected override void OnDisable() => distortionTween.Kill();

    /// <summary>Shaders are slow without a graphics card, so this one is only enabled while it does something.</summary>
    void Distort(float amount)
    {
        distortionImg.Enabled = amount > 0;
        distortionImg.OwnMaterial.SetFloat("_Distort", amount);
    }
}
