using Engine;

namespace Larkspur.Tweening;

/// <summary>Plays one tween on its object, by default whenever the object appears.</summary>
public class TweenAnimator : Component, ITweenAnimator
{
    [Authored] TweenEntry tween = new();
    [Authored] bool autoPlay = true;

    public virtual bool IsAnimating => tween.Tween.IsAnimating;

    /// <summary>The tween to play. Setting it discards all overrides made at run time.</summary>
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

    /// <summary>Plays after a delay, which later plays keep.</summary>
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

    /// <summary>
    /// Activates the object. True if that already started the tween: playing it again would start from the moved position.
    /// </summary>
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

    /// <summary>Completes with the tween, or when this object is destroyed, which stops the tween.</summary>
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

/// <summary>Animates a button when it is selected, when another one in its group is selected instead, and while it is idle.</summary>
public class ButtonTweenAnimator : Component, ITweenAnimator, IPointerClickHandler
{
    static readonly Dictionary<string, List<ButtonTweenAnimator>> groups = [];

    [Authored] TweenEntry onClick = new(), onDeselect = new(), idle = new();
    [Authored] bool continueIdleAfterClicked = true;
    [Authored] string buttonGroup = "";

    /// <summary>Whether the tweens replace the button's own way of showing presses.</summary>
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
