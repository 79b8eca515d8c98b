using System.Collections;
using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

/// <summary>
/// A button that grows or jumps when pressed, and blocks all others meanwhile. Listen to <see cref="onAnimStart"/> for the press or
/// <see cref="onAnimFinish"/> for its end: the normal press event isn't raised.
/// </summary>
public class SuperButton : Button
{
    /// <summary>The game time from which buttons respond again; shared by all.</summary>
    static double cooldownEndTime;

    /// <summary>Normal uses game time, anything else unscaled time.</summary>
    [Authored] AnimationUpdateMode updateMethod;

    [Authored] RectTransform? transformToAnimate;
    [Authored] AnimationTypes animationType = AnimationTypes.Scale;

    /// <summary>The scale, the fraction of the distance, and the highlight's opacity, over the press from 0 to 1.</summary>
    [Authored] AnimationCurve animCurveScale = new(new CurveKey(0, 1, 1, 1), new CurveKey(0.1f, 1.2f), new CurveKey(1, 1, -0.5f, -0.5f));
    [Authored] AnimationCurve animCurveMove = new(new CurveKey(0, 0, 1, 1), new CurveKey(0.1f, 1), new CurveKey(1, 0, -0.5f, -0.5f));
    [Authored] float animDuration = 0.2f;
    [Authored] float moveDistance = 10;
    [Authored] CanvasGroup? highlightCanvasGroup;
    [Authored] AnimationCurve animCurveHighlight = new(new CurveKey(0, 1), new CurveKey(0.5f, 0, -0.5f, 0), new CurveKey(1, 0));

    [Authored] DisableTypes disableType = DisableTypes.CanvasGroupAlpha;
    [Authored] CanvasGroup? disableCanvasGroup;
    [Authored] float disableCanvasGroupAlpha = 0.5f;
    [Authored] List<SceneObject> enableWhenInteractable = [], enableWhenNotInteractable = [];

    /// <summary>The sound of a press, played by <see cref="LarkspurAudioUITrigger"/>.</summary>
    [Authored] string audioOnAnimStart = "UI_In";

    public AuthoredEvent onAnimStart = new(), onAnimFinish = new();

    [Authored] bool lockOtherButtonsDuringAnim = true;
    [Authored] float lockCooldownAfterAnim = 0.3f;

    public string AudioOnAnimStart => audioOnAnimStart;

    public override bool Interactable
    {
        get => base.Interactable;
        set
        {
            base.Interactable = value;
            RefreshInteractable(value);
        }
    }

    [ProgramLoad]
    static void EndCooldown() => cooldownEndTime = 0;

    protected override void OnEnable()
    {
        base.OnEnable();
        RefreshInteractable(Interactable);
    }

    /// <summary>Shows whether the button can be pressed.</summary>
    public void RefreshInteractable(bool interactable)
    {
        if (disableType == DisableTypes.CanvasGroupAlpha)
        {
            if (disableCanvasGroup != null) disableCanvasGroup.Alpha = interactable ? 1 : disableCanvasGroupAlpha;
        }
        else if (disableType == DisableTypes.HierarchySwap)
        {
            foreach (var thing in enableWhenInteractable) thing.OrNull()?.SetActive(interactable);
            foreach (var thing in enableWhenNotInteractable) thing.OrNull()?.SetActive(!interactable);
        }
    }

    /// <summary>Locks buttons for about a frame longer than the press, whose end can take that long.</summary>
    const float LockMargin = 0.02f;

    // The original values of what a press changes; kept until the press has ended.
    Vector3? origScale;
    Vector2? origAnchoredPos;
    Routine? press;

    protected override AuthoredEvent Clicked => onAnimStart;

    public override void Click() => OnClick();

    /// <summary>Presses the button, unless it is disabled or a button has just been pressed.</summary>
    public void OnClick()
    {
        if (!Interactable || IsActiveAndEnabled && !IsInteractable || Clock.Time < cooldownEndTime - 1e-6) return;
        onAnimStart.Invoke();
        if (lockOtherButtonsDuringAnim) cooldownEndTime = Clock.Time + animDuration + LockMargin;
        if (IsDestroyed || !IsActiveAndEnabled) return;
        if (animationType == AnimationTypes.None || transformToAnimate == null)
        {
            OnAnimComplete();
            return;
        }
        // A press during another one starts again from where the first one started.
        EndPress();
        press = StartRoutine(Animate(transformToAnimate));
    }

    public void OnAnimComplete()
    {
        cooldownEndTime = Clock.Time + lockCooldownAfterAnim;
        onAnimFinish.Invoke();
    }

    IEnumerator Animate(RectTransform target)
    {
        var size = target.LocalScale;
        var place = target.AnchoredPosition;
        if (animationType == AnimationTypes.Scale) origScale = size; else origAnchoredPos = place;
        var way = moveDistance * (animationType == AnimationTypes.MoveUpDown ? Vector2.UnitY : Vector2.UnitX);
        float progress = 0;
        while (progress < 1)
        {
            float passed = updateMethod == AnimationUpdateMode.Normal ? Clock.DeltaTime : Clock.UnscaledDeltaTime;
            progress = animDuration > 0 ? progress + passed / animDuration : 1;
            if (animationType == AnimationTypes.Scale) target.LocalScale = size * animCurveScale.Evaluate(progress);
            else target.AnchoredPosition = place + way * animCurveMove.Evaluate(progress);
            if (highlightCanvasGroup != null) highlightCanvasGroup.Alpha = animCurveHighlight.Evaluate(progress);
            yield return null;
        }
        press = null;
        OnAnimComplete();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        EndPress();
    }

    /// <summary>Cancels a press: restores everything, without raising <see cref="onAnimFinish"/>.</summary>
    void EndPress()
    {
        if (press is null) return;
        press.Stop();
        press = null;
        if (transformToAnimate != null)
        {
            if (origScale is { } size) transformToAnimate.LocalScale = size;
            if (origAnchoredPos is { } place) transformToAnimate.AnchoredPosition = place;
        }
        if (highlightCanvasGroup != null) highlightCanvasGroup.Alpha = animCurveHighlight.Evaluate(animCurveHighlight.EndTime);
    }

    public enum AnimationTypes { None, Scale, MoveUpDown, MoveLeftRight }

    /// <summary>How a disabled button looks: dimmed, or replaced by other objects.</summary>
    public enum DisableTypes { None, CanvasGroupAlpha, HierarchySwap }
}
