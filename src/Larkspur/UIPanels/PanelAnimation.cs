using Engine;
using Larkspur.Tweening;

namespace Larkspur.UIPanels;

/// <summary>Shows how a panel comes and goes. Each task ends with its animation, or when another one takes its place.</summary>
public interface IPanelAnimationHandler
{
    Task TurnOn();
    Task TurnOff();
}

/// <summary>
/// Shows and hides a panel with its animator: the parameter "Enabled" leads to the clip for either, and the end of any clip ends
/// the wait.
/// </summary>
public class EngineAnimation_PanelAnimationHandler : IPanelAnimationHandler
{
    /// <summary>How long before a clip's end it counts as finished, so that the animator can't leave the clip first.</summary>
    const float EndLead = 0.05f;

    static readonly int EnabledPropId = Animator.Hash("Enabled");

    readonly Animator panelAnimator;
    Pledge? currentCompletionSource;

    public EngineAnimation_PanelAnimationHandler(Animator _animator)
    {
        panelAnimator = _animator;
        panelAnimator.LogsWarnings = false;
        var callbacks = panelAnimator.Object.AddComponent<AnimationEventCallbacks>();
        callbacks.OnClipFinished += Finish;
        if (panelAnimator.Controller is not { } controller)
            throw new InvalidOperationException($"{panelAnimator.Name} animator is missing an animator controller");
        foreach (var clip in controller.Clips) panelAnimator.AddClipEvent(clip.Name, clip.Length - EndLead, callbacks.ClipFinished);
    }

    public virtual Task TurnOn() => Play(true);

    public virtual Task TurnOff() => Play(false);

    Task Play(bool _enabled)
    {
        if (panelAnimator.Controller is not { Clips.Count: > 0 }) return Task.CompletedTask;
        // The same value again starts no clip: there is something to wait for only while the former one still plays.
        bool starts = panelAnimator.GetBool(EnabledPropId) != _enabled || currentCompletionSource != null;
        panelAnimator.SetBool(EnabledPropId, _enabled);
        currentCompletionSource?.Keep();
        var finished = currentCompletionSource = new();
        if (starts && panelAnimator.Enabled) panelAnimator.Settle();
        else Finish();
        return panelAnimator.WhileAlive(finished.Task);
    }

    void Finish()
    {
        currentCompletionSource?.Keep();
        currentCompletionSource = null;
    }

    /// <summary>Hears the ends of the animator's clips.</summary>
    public sealed class AnimationEventCallbacks : Component
    {
        public event Action? OnClipFinished;

        public void ClipFinished() => OnClipFinished?.Invoke();
    }
}

/// <summary>Shows and hides a panel with tweens, and moves it while it is on.</summary>
public class UIPanelTweenAnimator : Component, IPanelAnimationHandler, ITweenAnimator
{
    [Authored] TweenEntry onOpen = new(), onClose = new(), onIdle = new();
    Pledge? tweenCompletionSource;

    public virtual bool IsAnimating => onOpen.Tween.IsAnimating || onClose.Tween.IsAnimating || onIdle.Tween.IsAnimating;

    public virtual Task TurnOn() => Play(onOpen.Tween, OnOpenTweenComplete);

    public virtual Task TurnOff() => Play(onClose.Tween, OnTweenComplete);

    Task Play(TweenData _tween, Action _onComplete)
    {
        tweenCompletionSource?.Keep();
        var finished = tweenCompletionSource = new();
        _tween.OnComplete -= _onComplete;
        _tween.OnComplete += _onComplete;
        _tween.Play(Transform);
        return WhileAlive(finished.Task);
    }

    public void OnOpenTweenComplete()
    {
        onIdle.Tween.Play(Transform);
        OnTweenComplete();
    }

    public void OnTweenComplete() => tweenCompletionSource?.Keep();
}
