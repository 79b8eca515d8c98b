using Engine;
using Larkspur.Tweening;

namespace Larkspur.UIPanels;

/// <summary>Animates how a panel appears and disappears. Each task completes when its animation ends or another one replaces it.</summary>
public interface IPanelAnimationHandler
{
    Task TurnOn();
    Task TurnOff();
}

/// <summary>
/// Shows and hides a panel with its animator. The parameter "Enabled" selects the clip, and the task completes when any clip ends.
/// </summary>
public class EngineAnimation_PanelAnimationHandler : IPanelAnimationHandler
{
    /// <summary>A clip counts as finished this long before its end, so that the animator can't leave it first.</summary>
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
        // Setting the same value again starts no clip: only wait if the previous one is still playing.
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

    /// <summary>Reports when one of the animator's clips ends.</summary>
    public sealed class AnimationEventCallbacks : Component
    {
        public event Action? OnClipFinished;

        public void ClipFinished() => OnClipFinished?.Invoke();
    }
}

/// <summary>Shows and hides a panel with tweens, and animates it while it is on.</summary>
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
