using System.Numerics;

namespace Engine;

/// <summary>Base class of everything that can be pressed: whether it takes presses, and how it shows its state.</summary>
[NeedsRect]
public abstract class Selectable : Component, IPointerPressHandler, IPointerHoverHandler, ISelectHandler
{
    // Down in 70 ms, back in 140 ms with a spring.
    const float SinkTime = 0.07f, RiseTime = 0.14f;

    static readonly List<Selectable> moving = [];

    bool interactable = true, isPressed, isHovered, isInMotion, isSinking;

    /// <summary>When it appeared under the pointer; null if the pointer was moved onto it.</summary>
    double? cameUp;

    /// <summary>Whether the pointer has entered it since it appeared.</summary>
    bool wasReached;

    float sunk, sunkBefore, motionTime;

    /// <summary>If false, it ignores presses and looks disabled. Groups above can block them: see <see cref="IsInteractable"/>.</summary>
    public virtual bool Interactable
    {
        get => interactable;
        set
        {
            if (interactable == value) return;
            interactable = value;
            ShowState();
        }
    }

    /// <summary>Whether it takes presses now: it is active and interactable, and so are all canvas groups around it.</summary>
    public bool IsInteractable => interactable && IsActiveAndEnabled && CanvasGroup.AllowsInteraction(Object);

    /// <summary>
    /// For a control that appeared under the pointer: it ignores presses within this many seconds of the previous one, as somebody who
    /// keeps clicking meant what was there before. It also ignores them until it has been there for half that time. A control that the
    /// pointer was moved onto responds at once.
    /// </summary>
    public float RestWanted;

    /// <summary>
    /// Whether a control that appeared under the pointer ignores it until the pointer has moved further than a clicking hand
    /// trembles. For anything that costs something: even after a pause, a click may be meant for what was there before.
    /// </summary>
    public bool WantsMove;

    public SelectableLook Look = SelectableLook.Colors | SelectableLook.Sprites | SelectableLook.Sinks;

    /// <summary>The picture that shows the state; if null, the graphic on its own object.</summary>
    public Graphic? Picture;

    public Color HoverColor = Color.White, PressedColor = new(0.93f, 0.92f, 0.96f);

    /// <summary>Used if there is no <see cref="DisabledSprite"/>.</summary>
    public Color DisabledColor = new(0.8f, 0.77f, 0.86f, 0.6f);

    public Sprite? HoverSprite, PressedSprite, DisabledSprite;

    /// <summary>How far it sinks when pressed, in its parent's units.</summary>
    public float SinkDepth = 6;

    /// <summary>Whether it still ignores the pointer: see <see cref="WantsMove"/>.</summary>
    internal bool AwaitsMove => WantsMove && !wasReached;

    protected bool IsPressed => isPressed;

    /// <summary>Whether the last press came too early: see <see cref="RestWanted"/> and <see cref="WantsMove"/>.</summary>
    protected bool RefusesPress { get; private set; }

    protected bool IsHovered => isHovered;

    Graphic? Shown => Picture.OrNull() ?? Object.GetComponent<Graphic>();

    protected internal override void OnEnable() => ShowState();

    protected internal override void OnDisable()
    {
        isPressed = isHovered = wasReached = false;
        isSinking = false;
        InterfaceInput.LoseSight(Object);
        Sink(0);
        ShowState();
    }

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        bool isTooEarly = cameUp is { } since && Math.Min(pointer.RestBeforePress, 2 * (Clock.UnscaledTime - since)) < RestWanted;
        RefusesPress = isTooEarly || AwaitsMove;
        if (!IsInteractable || RefusesPress) return;
        isPressed = true;
        ShowState();
    }

    public virtual void OnPointerUp(PointerEvent pointer)
    {
        if (!isPressed) return;
        isPressed = false;
        ShowState();
    }

    public virtual void OnPointerEnter(PointerEvent pointer)
    {
        isHovered = wasReached = true;
        cameUp = Object.Rect!.Rect.Contains(pointer.OriginIn(Transform)) ? pointer.Arrival : null;
        ShowState();
    }

    public virtual void OnPointerExit(PointerEvent pointer)
    {
        isHovered = false;
        ShowState();
    }

    /// <summary>Called when it becomes <see cref="InterfaceInput.Selected"/>, usually by a press: typed keys now go to it.</summary>
    public virtual void OnSelect() { }

    public virtual void OnDeselect() { }

    /// <summary>Updates colours, sprites and movement to match the state.</summary>
    protected virtual void ShowState()
    {
        if (Object is null || Object.IsDestroyed) return;
        if (Shown is { } shown)
        {
            var whenDisabled = DisabledSprite == null ? DisabledColor : Color.White;
            if ((Look & SelectableLook.Colors) != 0)
                shown.StateTint = !interactable ? whenDisabled : isPressed ? PressedColor : isHovered ? HoverColor : Color.White;
            if ((Look & SelectableLook.Sprites) != 0 && shown is Image image)
                image.StateSprite = !interactable ? DisabledSprite
                    : isPressed ? PressedSprite ?? HoverSprite
                    : isHovered ? HoverSprite : null;
            if ((Look & SelectableLook.Colors) != 0 && shown is Image lit) lit.IsLit = interactable && isHovered && !isPressed;
        }
        if (isSinking != isPressed && (Look & SelectableLook.Sinks) != 0)
        {
            isSinking = isPressed;
            sunkBefore = sunk;
            motionTime = 0;
            if (!isInMotion) moving.Add(this);
            isInMotion = true;
        }
    }

    /// <summary>Animates controls that were just pressed or released.</summary>
    internal static void StepMotions()
    {
        for (int i = moving.Count - 1; i >= 0; i--)
        {
            var control = moving[i];
            if (!control.IsDestroyed && control.isInMotion && control.StepMotion()) continue;
            control.isInMotion = false;
            moving.RemoveAt(i);
        }
    }

    bool StepMotion()
    {
        motionTime += Clock.UnscaledDeltaTime;
        float share = Math.Min(motionTime / (isSinking ? SinkTime : RiseTime), 1);
        float goal = isSinking ? 1 : 0;
        Sink(sunkBefore + (goal - sunkBefore) * Eases.Apply(isSinking ? Ease.OutQuad : Ease.OutBack, share));
        return share < 1;
    }

    void Sink(float share)
    {
        if (sunk == share) return;
        sunk = share;
        if (Object.Rect is { } rect) rect.Shift = new Vector2(0, -SinkDepth * share);
    }

    internal static void Reset() => moving.Clear();
}

/// <summary>How a control shows that it is hovered, pressed or disabled; can be combined.</summary>
[Flags]
public enum SelectableLook
{
    None = 0,

    /// <summary>Tints its picture.</summary>
    Colors = 1,

    /// <summary>Replaces its picture's sprite.</summary>
    Sprites = 2,

    /// <summary>Sinks under the pointer and springs back.</summary>
    Sinks = 4,
}
