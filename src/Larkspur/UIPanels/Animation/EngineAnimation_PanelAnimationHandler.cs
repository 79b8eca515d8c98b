using Engine;

namespace Larkspur.UIPanels;

/// <summary>
/// Shows and hides a panel with its animator: the parameter "Enabled" leads to the clip for either, and the end of any clip ends
/// the wait.
/// </summary>
public partial class EngineAnimation_PanelAnimationHandler : IPanelAnimationHandler
{
    /// <summary>How long before a clip's end it counts as finished, so that the animator can't leave the clip first.</summary>
    const float EndLead = 0.05f;

    static readonly int EnabledPropId = Animator.Hash("Enabled");

    readonly Animator panelAnimator;
    TaskCompletionSource<bool>? currentCompletionSource;

    public EngineAnimation_PanelAnimationHandler(Animator _animator)
    {
        panelAnimator = _animator;
        panelAnimator.LogsWarnings = false;
        var callbacks = panelAnimator.Object.AddComponent<AnimationEventCallbacks>();
        callbacks.OnClipFinished += Finish;
        if (panelAnimator.Controller is not { } controller) throw new InvalidOperationException($"{panelAnimator.Name} animator is missing an animator controller");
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
        currentCompletionSource = new(TaskCreationOptions.RunContinuationsAsynchronously);
        var finished = currentCompletionSource.Task;
        if (starts && panelAnimator.Enabled) panelAnimator.Settle();
        else Finish();
        return panelAnimator.WhileAlive(finished);
    }

    void Finish()
    {
        currentCompletionSource?.TrySetResult(true);
        currentCompletionSource = null;
    }
}
