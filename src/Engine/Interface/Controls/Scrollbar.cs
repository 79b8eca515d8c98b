namespace Engine;

/// <summary>Shows which part of some content is in view, and scrolls it. Scroll views keep theirs up to date.</summary>
public sealed class Scrollbar : Selectable, IDragHandler
{
    float value, length = 0.2f, grip;
    SliderDirection direction = SliderDirection.BottomToTop;

    public Scrollbar() => Look = SelectableLook.Colors | SelectableLook.Sprites;

    /// <summary>Fired with the new value when the player or code changes it.</summary>
    public AuthoredEvent<float> Changed { get; set; } = new();

    public RectTransform? Handle;

    public SliderDirection Direction
    {
        get => direction;
        set { direction = value; Show(); }
    }

    /// <summary>From 0 at the start to 1 at the end.</summary>
    public float Value
    {
        get => value;
        set
        {
            float before = this.value;
            SetWithoutNotify(value, length);
            if (this.value != before) Changed.Invoke(this.value);
        }
    }

    /// <summary>The fraction that is in view, which is also the handle's length.</summary>
    public float Length { get => length; set => SetWithoutNotify(this.value, value); }

    public void SetWithoutNotify(float newValue, float newLength)
    {
        newValue = Math.Clamp(newValue, 0, 1);
        newLength = Math.Clamp(newLength, 0, 1);
        if (newValue == value && newLength == length) return;
        (value, length) = (newValue, newLength);
        Show();
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        Show();
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (!IsPressed || Handle?.Parent is not RectTransform track) return;
        float at = SliderTrack.ShareAt(pointer, track, direction), start = value * (1 - length);
        // Dragged by its handle, it follows the pointer; a press elsewhere centres the handle there.
        grip = at >= start && at <= start + length ? start - at : -length / 2;
        MoveTo(at + grip);
    }

    public void OnDragBegin(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer)
    {
        if (IsPressed && IsInteractable && Handle?.Parent is RectTransform track)
            MoveTo(SliderTrack.ShareAt(pointer, track, direction) + grip);
    }

    public void OnDragEnd(PointerEvent pointer) { }

    void MoveTo(float start)
    {
        if (length < 1) Value = start / (1 - length);
    }

    void Show()
    {
        if (Object is null || Handle is not { } handle) return;
        float start = value * (1 - length);
        SliderTrack.Span(handle, direction, start, start + length);
    }
}
