using Engine;

namespace Larkspur.Tweening;

/// <summary>Plays one tween on its object, by itself when the object appears.</summary>
public class TweenAnimator : Component, ITweenAnimator
{
    [Authored] TweenEntry tween = new();
    [Authored] bool autoPlay = true;

    public virtual bool IsAnimating => tween.Tween.IsAnimating;

    /// <summary>What it plays. Another entry is played from its authored values.</summary>
    [NotAuthored]
    public TweenEntry Tween
    {
        get => tween;
        set
        {
            tween = value;
            tween.ResetCurrentTween();
        }
    }

    public void Play()
    {
        Stop();
        tween.Tween.Play(Transform);
    }

    /// <summary>Waits first, now and in later plays.</summary>
    public void PlayWithDelay(float delay)
    {
        tween.Tween.SetDelayOverride(delay);
        Play();
    }

    public void Stop() => tween.Tween.Stop();

    public void Reset() => tween.Tween.Reset(Transform);

    protected override void OnEnable()
    {
        if (autoPlay) Play();
    }

    protected override void OnDisable()
    {
        Stop();
        Reset();
    }
}

public interface ITweenAnimator
{
    bool IsAnimating { get; }
}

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
        var ended = new Pledge();
        void End()
        {
            tween.OnComplete -= End;
            ended.Keep();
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

/// <summary>
/// Moves a button when it is chosen, when another of its group is chosen instead, and while nothing happens.
/// </summary>
public class ButtonTweenAnimator : Component, ITweenAnimator, IPointerClickHandler
{
    static readonly Dictionary<string, List<ButtonTweenAnimator>> groups = [];

    [Authored] TweenEntry onClick = new(), onDeselect = new(), idle = new();
    [Authored] bool continueIdleAfterClicked = true;
    [Authored] string buttonGroup = "";

    /// <summary>Whether the button's own way of showing presses gives way to the tweens.</summary>
    [Authored] bool shouldClearTransition = true;

    Button? button;
    bool selected;

    /// <summary>Forgets all groups.</summary>
    [ProgramLoad]
    public static void Init() => groups.Clear();

    public virtual bool IsAnimating => onClick.Tween.IsAnimating || idle.Tween.IsAnimating;

    protected override void Start()
    {
        button = GetComponent<Button>();
        if (shouldClearTransition && button is not null) button.Look = SelectableLook.None;
        idle.Tween.Play(Transform);
        onClick.Tween.OnComplete += OnClickComplete;
        if (string.IsNullOrWhiteSpace(buttonGroup)) return;
        if (!groups.TryGetValue(buttonGroup, out var members)) groups[buttonGroup] = members = [];
        members.Add(this);
    }

    protected override void OnDestroy()
    {
        if (groups.TryGetValue(buttonGroup, out var members)) members.Remove(this);
    }

    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (button.OrNull() is { IsInteractable: true }) Select();
    }

    public void Select()
    {
        selected = true;
        idle.Tween.Stop();
        onDeselect.Tween.Stop();
        onClick.Tween.Play(Transform);
        if (string.IsNullOrWhiteSpace(buttonGroup) || !groups.TryGetValue(buttonGroup, out var members)) return;
        foreach (var other in members.ToArray())
            if (other != this) other.Deselect();
    }

    public void Deselect()
    {
        if (!selected) return;
        selected = false;
        onClick.Tween.Stop();
        idle.Tween.Stop();
        onDeselect.Tween.Play(Transform);
    }

    void OnClickComplete()
    {
        if (continueIdleAfterClicked) idle.Tween.Play(Transform);
    }
}
