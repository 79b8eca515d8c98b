using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.StoryScenes;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>The stage on which scenes are played.</summary>
public sealed class PNL_VeyraNarrative : PNL_Narrative
{
    /// <summary>Seconds for the blur and the bars to fade in or out.</summary>
    const float FadeDuration = 1;

    [Authored] BlurredRoom backgroundBlur = null!;
    [Authored] Transform frameTop = null!, frameBottom = null!;
    [Authored] NarrativeTooltip tooltipRef = null!;
    [Authored] SceneObject skipButton = null!, debugButtonsHierarchy = null!;
    [Authored] Label fastForwardLabel = null!;

    /// <summary>Seconds; 0 moves at once.</summary>
    [Authored] float backgroundPanDuration = 0.25f;

    Tween blurBackgroundTween, frameBarsTween;
    TweenSequence? backgroundMoveTween;

    /// <summary>A scene requested by its address, and what to do when it ends.</summary>
    NarrativeGraph? managedNarrativeGraph;
    Action? onNarrativeCompletedCallback;

    /// <summary>For developers: whether characters come and go five times as fast.</summary>
    public static bool FastForwardNarrative { get; private set; }

    public override NarrativeController.ExitAnytimeSettings DefaultExitAnytimeSettings =>
        new() { isAllowedToExitAtAnytime = true, shouldResetDialogueScene = VeyraConsts.Debug.IsDebugMode };

    NarrativeController Controller => field ??= Object.GetComponent<NarrativeController>()!;

    static Transform Places => Service.Get<EnvironmentService>().Places;

    bool IsPlaying => Controller.CurrentState == NarrativeController.ControllerState.PlayingDialogue;

    /// <summary>Not during a payment: the answer being paid for would be saved into a finished scene.</summary>
    bool CanSkip => IsPlaying && !Controller.IsExiting && !StoryAnswers.IsPaying;

    /// <summary>Pans and zooms the background. A move that replaces another drops the other one's callback.</summary>
    /// <param name="position">In world units; it starts at 0.</param>
    public void MoveBackground(Vector2 position, float zoom, bool immediate, Action? onCompleted = null)
    {
        backgroundMoveTween?.Kill();
        backgroundMoveTween = null;
        if (immediate || backgroundPanDuration <= 0)
        {
            (Places.LocalPosition, Places.LocalScale) = (new(position, 0), new(zoom));
            onCompleted?.Invoke();
        }
        else backgroundMoveTween = new TweenSequence()
            .Insert(0, Places.TweenLocalPosition(new(position, 0), backgroundPanDuration).WithEase(Ease.InOutQuad))
            .Insert(0, Places.TweenScale(zoom, backgroundPanDuration).WithEase(Ease.InOutQuad))
            .InsertCallback(backgroundPanDuration, () => onCompleted?.Invoke());
    }

    public void PanBackground(Vector2 direction, float distance, float zoom, bool immediate, Action? onCompleted = null) =>
        MoveBackground(new Vector2(Places.LocalPosition.X, Places.LocalPosition.Y) + direction * distance, zoom, immediate, onCompleted);

    public void ToggleBackgroundBlur(bool enabled, bool immediate)
    {
        blurBackgroundTween.Kill();
        blurBackgroundTween = Tween.To(() => backgroundBlur.Strength, now => backgroundBlur.Strength = now, enabled ? 1f : 0, FadeDuration)
            .WithEase(Ease.OutQuad);
        if (immediate) blurBackgroundTween.Complete();
    }

    public void ToggleFrameBars(bool enabled, bool immediate)
    {
        frameBarsTween.Kill();
        var target = new Vector3(1, enabled ? 1 : 0, 1);
        frameBarsTween = Tween.To(() => frameTop.LocalScale, SetFrameBars, target, FadeDuration).WithEase(Ease.InOutQuad);
        if (immediate) frameBarsTween.Complete();
    }

    /// <summary>Clears the view of a room, for another panel that the scene waits for; false restores the stage.</summary>
    public void MakeWayForRoom(bool makesWay)
    {
        ToggleBackgroundBlur(!makesWay, immediate: false);
        ToggleFrameBars(!makesWay, immediate: false);
        ToggleSkipButton(!makesWay);
    }

    /// <param name="immediate">Whether the background jumps back instead of gliding. Everything else is reset at once.</param>
    public void ResetBackground(bool immediate)
    {
        MoveBackground(Vector2.Zero, 1, immediate);
        ToggleBackgroundBlur(true, immediate: true);
        ToggleFrameBars(true, immediate: true);
    }

    /// <summary>Asks first, since the player loses for good whatever the rest of the scene would have paid or offered.</summary>
    public void UI_SkipNarrative()
    {
        if (!CanSkip) return;
        UIPanelService.GetPopup(UIPopupIds.PopupYesNo).SetTitle("Story_SkipTitle").SetBodyText("Story_SkipBody").ShowPopupOnTop(answer =>
        {
            if (answer == PopupResult_Confirm && CanSkip) Skip();
        });
    }

    /// <summary>Ends the scene as if it had been read.</summary>
    void Skip()
    {
        var task = Controller.CurrentDialogueSceneOwner as TaskNode;
        int index = -1;
        task?.GetTaskChapterAndIndex(out _, out index);
        EventManager.Fire(this, new NarrativeSkippedEvent
        {
            NarrativeChapter = PlayerStory.Branch.StoryChapter,
            TaskId = task?.TaskId ?? "N/A",
            TaskIndex = index,
            NarrativeNodeId = Controller.CurrentActiveNodeId,
            NarrativeBranchID = task?.TaskNarrativeBranchMode?.ToString() ?? "",
            NarrativeNodesViewedCount = Controller.NumberOfNodeSequencesCompleted,
        });
        Controller.ExitNarrativeScene(true).Forget();
    }

    public void UI_GoBackToPreviousNarrativeScreen()
    {
        for (int steps = 0; Controller.GetPreviousNodesBatch(steps) is { Count: > 0 } batch; steps++)
        {
            if (!batch.Exists(node => node is DialogueNode or MultipleChoiceBase or PhoneNode)) continue;
            Controller.GoBackToPreviousNodesBatch(steps);
            return;
        }
    }

    public void UI_ToggleFastForward()
    {
        FastForwardNarrative = !FastForwardNarrative;
        fastForwardLabel.Text = FastForwardNarrative ? "Fast" : "Normal";
    }

    public void UI_Restart() => Controller.DebugRestartNarrative();

    protected override void OnInit()
    {
        this.Require(tooltipRef);
        this.Require(backgroundBlur);
        this.Require(frameTop);
        this.Require(frameBottom);
        this.Require(debugButtonsHierarchy);
        base.OnInit();
        debugButtonsHierarchy.SetActive(VeyraConsts.Debug.IsDebugMode);
        EventManager.Listen<RequestNarrativeViaAddressableKey>((_, request) => PlayByAddress(request).Forget(), this);
        EventManager.Listen<NarrativeEvents.ShowNarrative>(() => ToggleSkipButton(true), this);
        EventManager.Listen<NarrativeEvents.NarrativeSceneExited>(ClearStage, this);
        EventManager.Listen<NarrativeEvents.NarrativeSceneExited>(OnSceneExited, this);
    }

    protected override void InitialiseNarrative()
    {
        var assets = Service.Get<NarrativeAssetsService>();
        Controller.Initialise(assets.ActorDatabase, assets.EnvironmentsDatabase, assets.ItemsDatabase, assets.EventsDatabase);
    }

    protected override void OnTurnOn()
    {
        tooltipRef.Hide();
        ResetBackground(immediate: true);
        ToggleSkipButton(true);
    }

    protected override void OnTurnOff() => tooltipRef.Hide();

    /// <summary>Only now, so that the player sees a scene's characters walk off. They wait while a character is being created.</summary>
    protected override void OnHidden()
    {
        ResetBackground(immediate: true);
        if (!IsPlaying) Service.Get<NarrativeCharactersService>().UnloadAllCharacters();
    }

    [ProgramLoad]
    static void Forget() => FastForwardNarrative = false;

    /// <summary>New players get none: their first scene is the only one in which a character is created.</summary>
    void ToggleSkipButton(bool isShown) => skipButton.SetActive(isShown && !PlayerStory.User.IsNewUser);

    /// <summary>Leaves nothing to press while the scene's end is being saved.</summary>
    void ClearStage()
    {
        foreach (var (handler, _) in Controller.CurrentScreenHandlers) handler.Exit();
        ToggleSkipButton(false);
        tooltipRef.Hide();
    }

    void SetFrameBars(Vector3 scale) => frameTop.LocalScale = frameBottom.LocalScale = scale;

    /// <summary>The caller is told of the end even if there is nothing to play.</summary>
    async Task PlayByAddress(RequestNarrativeViaAddressableKey request)
    {
        string address = request.narrativeAddress ?? "";
        onNarrativeCompletedCallback = request.onNarrativeCompleted;
        try
        {
            if (ContentCatalogue.Has<NarrativeGraph>(address))
                managedNarrativeGraph = await VeyraAssets.LoadAssetAsync<NarrativeGraph>(address);
            else if (address.Length > 0)
                EngineLog.Error("The Addressable that was passed in was not a Narrative Graph. Cannot play a narrative scene for you.");
        }
        finally
        {
            if (managedNarrativeGraph is null) OnSceneExited();
        }
        if (managedNarrativeGraph is not { } scene) return;
        EventManager.Fire(this,
            new NarrativeEvents.RequestNarrative { dialogueScene = scene, exitAnytimeSettings = DefaultExitAnytimeSettings });
    }

    void OnSceneExited()
    {
        var completed = onNarrativeCompletedCallback;
        VeyraAssets.Release(managedNarrativeGraph);
        (managedNarrativeGraph, onNarrativeCompletedCallback) = (null, null);
        completed?.Invoke();
    }
}
