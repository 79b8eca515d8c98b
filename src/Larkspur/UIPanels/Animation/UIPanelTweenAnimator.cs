using Engine;
using Larkspur.Tweening;

namespace Larkspur.UIPanels;

/// <summary>Shows and hides a panel with tweens, and moves it while it is on.</summary>
public class UIPanelTweenAnimator : Component, IPanelAnimationHandler, ITweenAnimator
{
    [Authored] TweenEntry onOpen = new(), onClose = new(), onIdle = new();
    TaskCompletionSource<bool>? tweenCompletionSource;

    public virtual bool IsAnimating => onOpen.Tween.IsAnimating || onClose.Tween.IsAnimating || onIdle.Tween.IsAnimating;

    public virtual Task TurnOn() => Play(onOpen.Tween, OnOpenTweenComplete);

    public virtual Task TurnOff() => Play(onClose.Tween, OnTweenComplete);

    Task Play(TweenData _tween, Action _onComplete)
    {
        var finished = tweenCompletionSource = new(TaskCreationOptions.RunContinuationsAsynchronously);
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

    public void OnTweenComplete() => tweenCompletionSource?.TrySetResult(true);
}
