using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;

namespace Veyra.UI;

/// <summary>Covers the screen with a wipe, waits while the game changes behind it, and wipes it open again.</summary>
public sealed class PNL_SceneTransitionEffect : UIPanel
{
    /// <summary>Named after the game, which fades out as the cover closes.</summary>
    public enum TransitionState { Idle, FadeOut, Hang, FadeIn }

    public enum TransitionEffects
    {
        GenericFade01, GenericFade02, GenericFade03, GenericFade04, GenericFade05, GenericFade06,
        GenericFade07, GenericFade08, GenericFade09, GenericFade10, GenericFade11, GenericFade12,
    }

    public enum TransitionStyles { Default, Match3 }

    /// <summary>What the cover shows in transitions of one style.</summary>
    public sealed class TransitionStyleContainer
    {
        public TransitionStyles style;
        public SceneObject container = null!;
    }

    /// <summary>A greyscale picture: a pixel is covered once the wipe has passed its grey.</summary>
    public sealed class WipePattern
    {
        public Sprite greys = null!;

        /// <summary>-1 mirrors it along an axis.</summary>
        public Vector2 flip = Vector2.One;
    }

    internal const string Pattern = "_TransitionTexture", Cutoff = "_Cutoff";

    const float MinHangTime = 1;

    /// <summary>The longest step of a wipe in one frame, so that it doesn't jump after a slow one.</summary>
    const float LongestStep = 0.1f;

    static readonly TransitionEffects[] AllTransitionEffects = Enum.GetValues<TransitionEffects>();

    [Authored] Image cover = null!;
    [Authored] CanvasGroup canvasGroup = null!, decorations = null!;
    [Authored] float defaultFadeDuration = 0.5f;

    /// <summary>False fades the whole cover in and out instead of wiping it.</summary>
    [Authored] bool allowTransitionWipeEffects = true;

    [Authored] List<WipePattern> transitionEffectImages = [];
    [Authored] List<TransitionStyleContainer> transitionStyleContainers = [];

    float fadeOutTime, hangDuration, fadeInTime, timeInState, cutoff;
    bool canFadeOut, transitionsEnabled = true;
    Action? OnFadeOutCompleted, OnFadeInCompleted;

    [NotAuthored] public TransitionState CurrentTransitionState { get; private set; }

    public bool IsPerformingTransition => CurrentTransitionState != TransitionState.Idle;

    static PNL_SceneTransitionEffect Overlay =>
        Service.Get<UIPanelService>().GetPanel<PNL_SceneTransitionEffect>(UIPanelIds.SceneTransitionOverlay);

    bool MayOpen => canFadeOut && timeInState >= Math.Max(MinHangTime, hangDuration) && Display.IsComplete
        && !Service.Get<IEnvironmentService>().EnvironmentLoading;

    /// <inheritdoc cref="ShowTransition"/>
    public static void ShowRandomTransition(
        float? fadeOutTime = null, float hangDuration = 0.25f, float? fadeInTime = null, bool autoFadeOut = true,
        Action? onFadeOutCompleted = null, Action? onFadeInCompleted = null, TransitionStyles transitionStyle = TransitionStyles.Default)
    {
        var effect = AllTransitionEffects[Chance.Range(0, AllTransitionEffects.Length)];
        ShowTransition(effect, fadeOutTime, hangDuration, fadeInTime, autoFadeOut, onFadeOutCompleted, onFadeInCompleted, transitionStyle);
    }

    /// <summary>Starts a transition, or joins the running one. Each callback is called once: when covered, and when open again.</summary>
    /// <param name="autoFadeOut">False keeps the screen covered until <see cref="AllowFadeOut"/>.</param>
    public static void ShowTransition(
        TransitionEffects effect, float? fadeOutTime, float hangDuration, float? fadeInTime, bool autoFadeOut,
        Action? onFadeOutCompleted, Action? onFadeInCompleted, TransitionStyles transitionStyle)
    {
        var overlay = Overlay;
        if (!overlay.transitionsEnabled)
        {
            onFadeOutCompleted?.Invoke();
            onFadeInCompleted?.Invoke();
            return;
        }
        overlay.fadeOutTime = fadeOutTime ?? overlay.defaultFadeDuration;
        (overlay.hangDuration, overlay.fadeInTime, overlay.canFadeOut) = (hangDuration, fadeInTime ?? overlay.fadeOutTime, autoFadeOut);
        overlay.OnFadeOutCompleted += onFadeOutCompleted;
        overlay.OnFadeInCompleted += onFadeInCompleted;
        overlay.BeginTransition(effect, transitionStyle);
    }

    public static void AllowFadeOut() => Overlay.canFadeOut = true;

    /// <summary>With transitions disabled, callers are called back at once.</summary>
    public void ToggleTransitionsEnabled(bool enabled) => transitionsEnabled = enabled;

    void BeginTransition(TransitionEffects effect, TransitionStyles style)
    {
        if (CurrentTransitionState == TransitionState.Idle) Appear(transitionEffectImages[(int)effect], style);
        if (CurrentTransitionState == TransitionState.Hang) CallOnce(ref OnFadeOutCompleted);
        else if (CurrentTransitionState != TransitionState.FadeOut)
        {
            // A cover that is opening closes again from where it is.
            Enter(TransitionState.FadeOut, (allowTransitionWipeEffects ? MathF.Sqrt(cutoff) : cutoff) * fadeOutTime);
            EventManager.Fire(this, new TransitionEvents.FadeOutTriggered { fadeDuration = fadeOutTime });
        }
    }

    void Appear(WipePattern pattern, TransitionStyles style)
    {
        foreach (var decoration in transitionStyleContainers) decoration.container.SetActive(decoration.style == style);
        cover.OwnMaterial.SetSprite(Pattern, pattern.greys);
        cover.Transform.LocalScale = new(pattern.flip, 1);
        Draw(0);
        UIPanelService.Show(PanelId);
        Locked = true;      // modes hide all panels as they change
    }

    protected override void Update()
    {
        timeInState += CurrentTransitionState == TransitionState.Hang ? Clock.DeltaTime : Math.Min(Clock.DeltaTime, LongestStep);
        switch (CurrentTransitionState)
        {
            case TransitionState.FadeOut when timeInState < fadeOutTime: Draw(Eased(timeInState / fadeOutTime)); break;
            case TransitionState.FadeOut: Covered(); break;
            case TransitionState.Hang when MayOpen:
                Enter(TransitionState.FadeIn);
                EventManager.Fire(this, new TransitionEvents.FadeInTriggered { fadeDuration = fadeInTime });
                break;
            case TransitionState.FadeIn when timeInState < fadeInTime: Draw(1 - Eased(timeInState / fadeInTime)); break;
            case TransitionState.FadeIn: Opened(); break;
        }
    }

    /// <summary>Once disabled, it no longer covers anything, so whatever waits for it continues.</summary>
    protected override void OnDisable()
    {
        if (CurrentTransitionState == TransitionState.FadeOut) Covered();
        if (IsPerformingTransition) Opened();
    }

    void Covered()
    {
        Enter(TransitionState.Hang);
        Draw(1);
        CallOnce(ref OnFadeOutCompleted);
        EventManager.Fire(this, new TransitionEvents.FadeOutCompleted());
    }

    void Opened()
    {
        Enter(TransitionState.Idle);
        Draw(0);
        Locked = false;
        UIPanelService.Hide(PanelId);
        CallOnce(ref OnFadeInCompleted);
        EventManager.Fire(this, new TransitionEvents.FadeInCompleted());
    }

    void Enter(TransitionState state, float time = 0) => (CurrentTransitionState, timeInState) = (state, time);

    float Eased(float share) => allowTransitionWipeEffects ? share * share : share;

    void Draw(float covered)
    {
        cutoff = covered;
        cover.OwnMaterial.SetFloat(Cutoff, allowTransitionWipeEffects ? covered : 1);
        canvasGroup.Alpha = allowTransitionWipeEffects ? 1 : covered;
        Display.IsCovered = covered >= 1;
        decorations.Alpha = Math.Clamp(5 * covered - 4, 0, 1);
    }

    /// <summary>A callback that fails holds up neither the others nor the cover.</summary>
    void CallOnce(ref Action? callbacks)
    {
        var due = callbacks;
        callbacks = null;
        foreach (var callback in Delegate.EnumerateInvocationList(due))
        {
            try { callback(); }
            catch (Exception error) { EngineLog.Exception(error, this); }
        }
    }
}

/// <summary>A still picture of the last frame, which is wiped away once the game has changed behind it.</summary>
public sealed class PNL_RapidSceneTransitionEffect : UIPanel
{
    [Authored] RawImage transitionImage = null!;
    [Authored] float defaultFadeDuration = 0.25f;
    Tween fading;

    protected override void OnInit() => transitionImage.Material = transitionImage.Material?.Copy();

    /// <summary>The panel takes ownership of the picture.</summary>
    public void SetTransitionTexture(Picture texture)
    {
        fading.Kill();
        DropPicture();
        transitionImage.Picture = texture;
        Draw(1);
    }

    /// <summary>Wipes the picture away, once all behind it can be seen, and hides the panel.</summary>
    public async Task FadeOut()
    {
        var picture = transitionImage.Picture;
        await Display.WaitUntilComplete();
        if (transitionImage.Picture != picture) return;       // another transition has taken over
        if (!fading.IsActive) fading = Tween.To(() => 1f, Draw, 0f, defaultFadeDuration).WithOwner(this).OnComplete(Disappear);
        await fading.Wait();
    }

    void Disappear()
    {
        Locked = false;
        UIPanelService.Hide(PanelId);
        DropPicture();
    }

    void Draw(float covered)
    {
        Display.IsCovered = covered >= 1;
        transitionImage.Material?.SetFloat(PNL_SceneTransitionEffect.Cutoff, covered);
    }

    void DropPicture()
    {
        if (transitionImage.Picture is { } old) Destroy(old);
        transitionImage.Picture = null;
    }
}
