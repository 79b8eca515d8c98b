using System.Collections;
using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

public partial class SuperButton
{
    /// <summary>Longer than the press by a frame or so, which its end may take.</summary>
    const float LockMargin = 0.02f;

    // What the press changes, as it was before; kept until the press has ended.
    Vector3? origScale;
    Vector2? origAnchoredPos;
    Routine? press;

    protected override AuthoredEvent Clicked => onAnimStart;

    public override void Click() => OnClick();

    /// <summary>Presses the button, unless it doesn't answer or another press was just made.</summary>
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
        // A press during a press begins anew, from where the first one began.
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

    /// <summary>Cuts a press short: everything is as before it, and nobody hears of its end.</summary>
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
}
