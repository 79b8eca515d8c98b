using Engine;

namespace Larkspur.Tweening;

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
