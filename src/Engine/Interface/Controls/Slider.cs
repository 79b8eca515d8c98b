using System.Numerics;

namespace Engine;

/// <summary>
/// A value between two ends that the player may drag, or that only shows progress when it is not interactable. The fill is
/// stretched from the start to the value; the handle stands at it. Both are tied to their parents.
/// </summary>
public class Slider : Selectable, IDragHandler
{
    float min, max = 1, value, grip;
    SliderDirection direction;

    public Slider() => Look = SelectableLook.Colors | SelectableLook.Sprites;

    /// <summary>Runs with the new value when it changes.</summary>
    public AuthoredEvent<float> Changed { get; set; } = new();

    public RectTransform? Fill;

    public RectTransform? Handle;

    public bool WholeNumbers;

    public SliderDirection Direction
    {
        get => direction;
        set { direction = value; Show(); }
    }

    public float Min
    {
        get => min;
        set { min = value; Set(this.value, tells: true); Show(); }
    }

    public float Max
    {
        get => max;
        set { max = value; Set(this.value, tells: true); Show(); }
    }

    public float Value { get => value; set => Set(value, tells: true); }

    /// <summary>The value as a share of the way from <see cref="Min"/> to <see cref="Max"/>.</summary>
    [NotAuthored]
    public float NormalizedValue
    {
        get => max > min ? (value - min) / (max - min) : 0;
        set => Value = min + (max - min) * value;
    }

    public void SetWithoutNotify(float newValue) => Set(newValue, tells: false);

    void Set(float newValue, bool tells)
    {
        if (float.IsNaN(newValue)) return;
        if (!IsAwake)
        {
            value = newValue;       // content may fill in the value before its ends
            return;
        }
        newValue = Math.Clamp(newValue, min, Math.Max(min, max));
        if (WholeNumbers) newValue = MathF.Round(newValue);
        if (newValue == value) return;
        value = newValue;
        Show();
        if (tells) Changed.Invoke(value);
    }

    protected internal override void Awake() => Set(value, tells: false);

    protected internal override void OnEnable()
    {
        base.OnEnable();
        Show();
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (!IsPressed || Track is not { } track) return;
        // Held by its handle it doesn't jump; elsewhere the handle comes to the pointer.
        grip = 0;
        if (Handle is { } handle && handle.Rect.Contains(pointer.PositionIn(handle)))
            grip = NormalizedValue - SliderTrack.ShareAt(pointer, track, direction);
        else NormalizedValue = SliderTrack.ShareAt(pointer, track, direction);
    }

    public virtual void OnDragBegin(PointerEvent pointer) { }

    public virtual void OnDrag(PointerEvent pointer)
    {
        if (IsPressed && IsInteractable && Track is { } track) NormalizedValue = SliderTrack.ShareAt(pointer, track, direction) + grip;
    }

    public virtual void OnDragEnd(PointerEvent pointer) { }

    RectTransform? Track => (Handle ?? Fill)?.Parent as RectTransform;

    void Show()
    {
        if (Object is null) return;
        float share = NormalizedValue;
        if (Fill is { } fill) SliderTrack.Span(fill, direction, 0, share);
        if (Handle is { } handle) SliderTrack.Span(handle, direction, share, share);
    }
}

/// <summary>Where a slider or scrollbar leads as its value grows.</summary>
public enum SliderDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

/// <summary>Turns places along a track into shares from 0 to 1 and back, in any direction.</summary>
static class SliderTrack
{
    public static int Axis(SliderDirection direction) => direction is SliderDirection.LeftToRight or SliderDirection.RightToLeft ? 0 : 1;

    static bool IsBackwards(SliderDirection direction) => direction is SliderDirection.RightToLeft or SliderDirection.TopToBottom;

    /// <summary>Ties a part to the stretch of its parent between two shares, and leaves its other axis alone.</summary>
    public static void Span(RectTransform part, SliderDirection direction, float from, float to)
    {
        if (IsBackwards(direction)) (from, to) = (1 - to, 1 - from);
        int axis = Axis(direction);
        Vector2 min = part.AnchorMin, max = part.AnchorMax;
        min[axis] = from;
        max[axis] = to;
        part.AnchorMin = min;
        part.AnchorMax = max;
    }

    /// <summary>The share of a track at which the pointer is; beyond its ends below 0 or above 1.</summary>
    public static float ShareAt(PointerEvent pointer, RectTransform track, SliderDirection direction)
    {
        int axis = Axis(direction);
        var area = track.Rect;
        float length = area.Size[axis];
        if (length <= 0) return 0;
        float share = (pointer.PositionIn(track)[axis] - area.Min[axis]) / length;
        return IsBackwards(direction) ? 1 - share : share;
    }
}
