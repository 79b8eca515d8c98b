using System.Numerics;

namespace Engine;

/// <summary>
/// A value in a range, which the player can drag; if not interactable, it only shows progress. The fill stretches from the start to
/// the value, and the handle is at the value. Both are anchored to their parents.
/// </summary>
public class Slider : Selectable, IDragHandler
{
    float min, max = 1, value, grip;
    SliderDirection direction;

    public Slider() => Look = SelectableLook.Colors | SelectableLook.Sprites;

    /// <summary>Fired with the new value when it changes.</summary>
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

    /// <summary>The value as a fraction of the way from <see cref="Min"/> to <see cref="Max"/>.</summary>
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
            value = newValue;       // content may set the value before its limits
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
        // Pressing the handle doesn't make it jump; a press elsewhere moves it to the pointer.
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

/// <summary>The direction in which a slider's or scrollbar's value grows.</summary>
public enum SliderDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

/// <summary>Converts positions along a track to fractions from 0 to 1 and back, in any direction.</summary>
static class SliderTrack
{
    public static int Axis(SliderDirection direction) => direction is SliderDirection.LeftToRight or SliderDirection.RightToLeft ? 0 : 1;

    static bool IsBackwards(SliderDirection direction) => direction is SliderDirection.RightToLeft or SliderDirection.TopToBottom;

    /// <summary>Anchors a part between two fractions of its parent, and leaves its other axis alone.</summary>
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

    /// <summary>The pointer's position as a fraction of the track; beyond its ends, below 0 or above 1.</summary>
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
