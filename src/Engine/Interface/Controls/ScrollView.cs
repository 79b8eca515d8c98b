using System.Numerics;

namespace Engine;

/// <summary>
/// Scrolls <see cref="Content"/> within <see cref="Viewport"/>, by dragging, the wheel, scrollbars or code. Put a
/// <see cref="RectMask"/> on the viewport, and a picture or <see cref="HitArea"/> wherever the player should be able to drag.
/// </summary>
[NeedsRect]
public sealed class ScrollView : Component, IPointerPressHandler, IDragHandler, IScrollHandler
{
    public RectTransform Content = null!;

    /// <summary>If null, the scroll view's own rectangle.</summary>
    public RectTransform? Viewport;

    public bool Horizontal, Vertical = true;

    public ScrollLimit Limit;

    /// <summary>Whether it keeps gliding when released.</summary>
    public bool HasMomentum = true;

    /// <summary>The fraction of its speed that a glide has left after a second.</summary>
    public float Deceleration = 0.1f;

    /// <summary>Units per notch of the wheel.</summary>
    public float WheelStep = 120;

    public Scrollbar? HorizontalScrollbar, VerticalScrollbar;

    /// <summary>Fired when the content has moved.</summary>
    public AuthoredEvent<Vector2> Moved { get; set; } = new();

    /// <summary>In the viewport's units per second.</summary>
    [NotAuthored] public Vector2 Velocity { get; set; }

    /// <summary>Which part is in view, from (0, 0) at the lower left to (1, 1) at the upper right.</summary>
    [NotAuthored]
    public Vector2 NormalizedPosition
    {
        get => new(GetNormalized(0), GetNormalized(1));
        set
        {
            SetNormalized(0, value.X);
            SetNormalized(1, value.Y);
        }
    }

    /// <summary>1 at the top, 0 at the bottom.</summary>
    [NotAuthored] public float VerticalNormalizedPosition { get => GetNormalized(1); set => SetNormalized(1, value); }

    /// <summary>0 at the left, 1 at the right.</summary>
    [NotAuthored] public float HorizontalNormalizedPosition { get => GetNormalized(0); set => SetNormalized(0, value); }

    RectTransform View => Viewport ?? Object.Rect!;

    /// <summary>The content's rectangle in the space of the viewport.</summary>
    Rectangle ContentArea =>
        Matrix4x4.Invert(View.LocalToWorld, out var toView) ? Content.Rect.Transform(Content.LocalToWorld * toView) : default;

    bool Scrolls(int axis) => axis == 0 ? Horizontal : Vertical;

    float GetNormalized(int axis)
    {
        Rectangle content = ContentArea, view = View.Rect;
        float hidden = content.Size[axis] - view.Size[axis];
        // If everything fits, the content is at its start.
        return hidden <= 0.01f ? axis : (view.Min[axis] - content.Min[axis]) / hidden;
    }

    void SetNormalized(int axis, float share)
    {
        if (!float.IsFinite(share)) return;
        Rectangle content = ContentArea, view = View.Rect;
        float hidden = Math.Max(0, content.Size[axis] - view.Size[axis]);
        var move = Vector2.Zero;
        move[axis] = hidden > 0 ? view.Min[axis] - share * hidden - content.Min[axis] : BeyondEnd(axis, content, view);
        Velocity = axis == 0 ? Velocity with { X = 0 } : Velocity with { Y = 0 };
        Move(move);
    }

    /// <summary>Moves content by a distance in the viewport's units.</summary>
    void Move(Vector2 by)
    {
        if (by == Vector2.Zero) return;
        var world = Vector3.TransformNormal(new(by, 0), View.LocalToWorld);
        Content.Position += world;
    }

    /// <summary>How far the content would have to move to leave no gap; 0 when it is in place.</summary>
    static float BeyondEnd(int axis, Rectangle content, Rectangle view)
    {
        float low = view.Min[axis] - content.Min[axis], high = view.Max[axis] - content.Max[axis];
        if (content.Size[axis] <= view.Size[axis]) return axis == 0 ? low : high;      // short content is aligned to the top left
        return low < 0 ? low : high > 0 ? high : 0;
    }

    /// <summary>Scrolls part of the content into view, no further than needed.</summary>
    public void ScrollTo(RectTransform part, float margin = 0)
    {
        if (!Matrix4x4.Invert(View.LocalToWorld, out var toView)) return;
        Rectangle wanted = part.Rect.Transform(part.LocalToWorld * toView).Inflate(margin), view = View.Rect;
        var move = Vector2.Zero;
        for (int axis = 0; axis < 2; axis++)
        {
            if (!Scrolls(axis)) continue;
            float low = view.Min[axis] - wanted.Min[axis], high = view.Max[axis] - wanted.Max[axis];
            move[axis] = low > 0 ? low : high < 0 ? high : 0;
        }
        Velocity = Vector2.Zero;
        Move(move);
        KeepInside();
    }

    /// <returns>Whether the content had to move.</returns>
    bool KeepInside()
    {
        Rectangle content = ContentArea, view = View.Rect;
        var back = new Vector2(Horizontal ? BeyondEnd(0, content, view) : 0, Vertical ? BeyondEnd(1, content, view) : 0);
        Move(back);
        return back != Vector2.Zero;
    }

    /// <summary>How fast it springs back from beyond an end: half of the way takes about 1.7/Stiffness seconds.</summary>
    const float Stiffness = 14;

    /// <summary>Below this speed it stops, in units per second.</summary>
    const float LeastSpeed = 4;

    /// <summary>How fast it follows the wheel: most of the way within a tenth of a second.</summary>
    const float WheelSpeed = 22;

    bool isDragged, isHeld;
    int finger;
    Vector2 wheelLeft, grip, dragged, shownPosition = new(float.NaN);
    Rectangle knownContent, knownView;

    protected internal override void OnEnable()
    {
        HorizontalScrollbar.OrNull()?.Changed.AddListener(FollowHorizontal);
        VerticalScrollbar.OrNull()?.Changed.AddListener(FollowVertical);
        knownContent = default;
    }

    protected internal override void OnDisable()
    {
        isDragged = isHeld = false;
        Velocity = wheelLeft = Vector2.Zero;
        HorizontalScrollbar.OrNull()?.Changed.RemoveListener(FollowHorizontal);
        VerticalScrollbar.OrNull()?.Changed.RemoveListener(FollowVertical);
    }

    void FollowHorizontal(float value) => HorizontalNormalizedPosition = value;

    void FollowVertical(float value) => VerticalNormalizedPosition = value;

    /// <summary>A touch stops the glide.</summary>
    public void OnPointerDown(PointerEvent pointer)
    {
        isHeld = true;
        Velocity = wheelLeft = Vector2.Zero;
    }

    public void OnPointerUp(PointerEvent pointer) => isHeld = false;

    /// <summary>A row that scrolls sideways may lie within a column that scrolls up and down.</summary>
    public bool AcceptsDrag(Vector2 direction)
    {
        bool isAcross = MathF.Abs(direction.X) > MathF.Abs(direction.Y);
        return Scrolls(isAcross ? 0 : 1);
    }

    public void OnDragBegin(PointerEvent pointer)
    {
        if (isDragged) return;      // only one finger drags at a time
        finger = pointer.Id;
        isDragged = isHeld = true;
        Velocity = wheelLeft = dragged = Vector2.Zero;
        grip = ContentArea.Min - pointer.PressPositionIn(View);
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (!isDragged || pointer.Id != finger) return;
        Rectangle content = ContentArea, view = View.Rect;
        var wanted = pointer.PositionIn(View) + grip - content.Min;
        for (int axis = 0; axis < 2; axis++)
        {
            if (!Scrolls(axis)) { wanted[axis] = 0; continue; }
            if (Limit == ScrollLimit.None) continue;
            var moved = content with { X = content.X + wanted.X, Y = content.Y + wanted.Y };
            float beyond = BeyondEnd(axis, moved, view);
            if (beyond == 0) continue;
            wanted[axis] += beyond;
            if (Limit == ScrollLimit.Elastic) wanted[axis] -= Stretch(beyond, view.Size[axis]);
        }
        Move(wanted);
        dragged += wanted;
    }

    public void OnDragEnd(PointerEvent pointer)
    {
        if (pointer.Id != finger) return;
        MeasureDrag(Clock.UnscaledDeltaTime);
        isDragged = isHeld = false;
        if (!HasMomentum) Velocity = Vector2.Zero;
    }

    /// <summary>Beyond an end the content follows the pointer less and less, and never further than the view's own size.</summary>
    static float Stretch(float beyond, float size) =>
        size <= 0 ? 0 : MathF.Sign(beyond) * size * (1 - 1 / (MathF.Abs(beyond) * 0.55f / size + 1));

    public void OnScroll(PointerEvent pointer)
    {
        var notches = pointer.Scroll;
        // A plain wheel scrolls sideways if that is the only direction.
        if (Horizontal && !Vertical && notches.X == 0) notches = new(-notches.Y, 0);
        Velocity = Vector2.Zero;
        wheelLeft += new Vector2(Horizontal ? -notches.X * WheelStep : 0, Vertical ? -notches.Y * WheelStep : 0);
    }

    protected internal override void LateUpdate()
    {
        if (Content is null) return;
        if (isDragged) MeasureDrag(Clock.UnscaledDeltaTime);
        else if (!isHeld) Glide(Clock.UnscaledDeltaTime);
        Rectangle content = ContentArea, view = View.Rect;
        if (content == knownContent && view == knownView) return;
        (knownContent, knownView) = (content, view);
        ShowScrollbars(content, view);
        var position = NormalizedPosition;
        if (position == shownPosition) return;
        shownPosition = position;
        Moved.Invoke(position);
    }

    /// <summary>A pointer at rest also reduces the speed, so that the content stays where it is released.</summary>
    void MeasureDrag(float time)
    {
        if (time > 0) Velocity = Vector2.Lerp(Velocity, dragged / time, Math.Min(1, time * 20));
        dragged = Vector2.Zero;
    }

    void Glide(float time)
    {
        if (time <= 0) return;
        if (wheelLeft != Vector2.Zero) TurnOn(time);
        Rectangle content = ContentArea, view = View.Rect;
        Vector2 move = Vector2.Zero, speed = Velocity;
        for (int axis = 0; axis < 2; axis++)
        {
            if (!Scrolls(axis)) { speed[axis] = 0; continue; }
            float beyond = Limit == ScrollLimit.None ? 0 : BeyondEnd(axis, content, view);
            if (beyond != 0 && (Limit == ScrollLimit.Clamped || MathF.Abs(beyond) < 0.05f && MathF.Abs(speed[axis]) < LeastSpeed))
            {
                move[axis] = beyond;
                speed[axis] = 0;
            }
            else if (beyond != 0)
            {
                // A critically damped spring, solved exactly, so that it looks the same at any frame rate.
                float away = -beyond, pull = speed[axis] + Stiffness * away, fade = MathF.Exp(-Stiffness * time);
                move[axis] = (away + pull * time) * fade - away;
                speed[axis] = (speed[axis] - pull * Stiffness * time) * fade;
            }
            else if (speed[axis] != 0)
            {
                speed[axis] *= MathF.Pow(Math.Clamp(Deceleration, 0, 1), time);
                if (MathF.Abs(speed[axis]) < LeastSpeed) speed[axis] = 0;
                move[axis] = speed[axis] * time;
            }
        }
        Velocity = speed;
        Move(move);
    }

    /// <summary>Scrolls the next bit of what the wheel asked for, and stops at an end.</summary>
    void TurnOn(float time)
    {
        var bit = wheelLeft.LengthSquared() < 1 ? wheelLeft : wheelLeft * (1 - MathF.Exp(-WheelSpeed * time));
        wheelLeft -= bit;
        Move(bit);
        if (Limit != ScrollLimit.None && KeepInside()) wheelLeft = Vector2.Zero;
    }

    void ShowScrollbars(Rectangle content, Rectangle view)
    {
        Show(HorizontalScrollbar, 0);
        Show(VerticalScrollbar, 1);

        void Show(Scrollbar? bar, int axis)
        {
            if (bar == null) return;
            float length = content.Size[axis] > 0 ? Math.Min(1, view.Size[axis] / content.Size[axis]) : 1;
            bar.SetWithoutNotify(GetNormalized(axis), length);
            bar.Object.SetActive(length < 0.999f);
        }
    }
}

/// <summary>What happens at the ends of a scroll view: it stretches and springs back, stops, or scrolls on for ever.</summary>
public enum ScrollLimit { Elastic, Clamped, None }
