using System.Numerics;

namespace Engine;

/// <summary>
/// Moves <see cref="Content"/> behind the frame of <see cref="Viewport"/>, by dragging, the wheel, scrollbars or code. Put a
/// <see cref="RectMask"/> on the viewport, and a picture or <see cref="HitArea"/> where the player shall be able to drag.
/// </summary>
[NeedsRect]
public sealed partial class ScrollView : Component, IPointerPressHandler, IDragHandler, IScrollHandler
{
    public RectTransform Content = null!;

    /// <summary>Without one, the view's own rectangle.</summary>
    public RectTransform? Viewport;

    public bool Horizontal, Vertical = true;

    public ScrollLimit Limit;

    /// <summary>Whether it glides on when it is let go.</summary>
    public bool HasMomentum = true;

    /// <summary>The share of its speed that a glide keeps after a second.</summary>
    public float Deceleration = 0.1f;

    /// <summary>Units that a notch of the wheel moves.</summary>
    public float WheelStep = 120;

    public Scrollbar? HorizontalScrollbar, VerticalScrollbar;

    /// <summary>Runs when the content has moved.</summary>
    public AuthoredEvent<Vector2> Moved { get; set; } = new();

    /// <summary>In the viewport's units a second.</summary>
    [NotAuthored] public Vector2 Velocity { get; set; }

    /// <summary>Which part is in view: (0, 0) the left and lower end, (1, 1) the right and upper one.</summary>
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
    Rectangle ContentArea => Matrix4x4.Invert(View.LocalToWorld, out var toView) ? Content.Rect.Transform(Content.LocalToWorld * toView) : default;

    bool Scrolls(int axis) => axis == 0 ? Horizontal : Vertical;

    float GetNormalized(int axis)
    {
        Rectangle content = ContentArea, view = View.Rect;
        float hidden = content.Size[axis] - view.Size[axis];
        // Where everything fits, it stands at its beginning.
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
        if (content.Size[axis] <= view.Size[axis]) return axis == 0 ? low : high;      // short content stands at the left and at the top
        return low < 0 ? low : high > 0 ? high : 0;
    }

    /// <summary>Brings a part of the content into view, no further than needed.</summary>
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
}
