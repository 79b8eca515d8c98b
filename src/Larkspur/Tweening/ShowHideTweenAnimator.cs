using Engine;

namespace Larkspur.Tweening;

/// <summary>Plays one tween when its object is shown and another before it is hidden.</summary>
public sealed class ShowHideTweenAnimator : Component
{
    [Authored] TweenEntry onShow = new(), onHide = new();
    [Authored] bool autoPlayOnShow = true;
    [Authored] bool disableSceneobjectAfterOnHideTween = true;

    protected override void OnEnable()
    {
        if (autoPlayOnShow) onShow.Tween.Play(Transform);
    }

    public void Show()
    {
        if (!Appear()) onShow.Tween.Play(Transform);
    }

    /// <summary>Switches the object on. True when that alone started the tween: a second play would begin from moved places.</summary>
    bool Appear()
    {
        bool wasOn = IsActiveAndEnabled;
        Object.SetActive(true);
        return autoPlayOnShow && !wasOn && IsActiveAndEnabled;
    }

    public void Hide()
    {
        if (!Object.ActiveInHierarchy) return;
        onHide.Tween.OnComplete -= Disappear;
        onHide.Tween.OnComplete += Disappear;
        onHide.Tween.Play(Transform);
    }

    public Task ShowAsync()
    {
        bool plays = Appear();
        return plays && !onShow.Tween.IsAnimating ? Task.CompletedTask : WaitEnd(onShow.Tween, plays, then: null);
    }

    public Task HideAsync() => Object.ActiveInHierarchy ? WaitEnd(onHide.Tween, isPlaying: false, Disappear) : Task.CompletedTask;

    /// <summary>Ends with the tween, or with this object: then no tween goes on.</summary>
    Task WaitEnd(TweenData tween, bool isPlaying, Action? then)
    {
        var ended = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        void End()
        {
            tween.OnComplete -= End;
            ended.TrySetResult();
            then?.Invoke();
        }
        tween.OnComplete += End;
        if (!isPlaying) tween.Play(Transform);
        return WhileAlive(ended.Task);
    }

    void Disappear()
    {
        if (disableSceneobjectAfterOnHideTween) Object.SetActive(false);
    }
}
