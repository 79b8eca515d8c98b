using System.Numerics;

namespace Engine;

/// <summary>
/// A rectangle of the interface, anchored to its parent's. Each of its sides keeps its distance to an anchor, a fraction of the
/// parent's rectangle; where both anchors of an axis are one, the size is fixed. Its own coordinates begin at the pivot, y
/// goes up, and every value is right whenever it is asked for, even while a layout is due.
/// </summary>
public sealed partial class RectTransform : Transform
{
    static readonly Vector2 middle = new(0.5f);

    Vector2 anchorMin = middle, anchorMax = middle, pivot = middle, anchoredPosition, sizeDelta = new(100), shift;
    float depth;

    internal RectTransform(SceneObject owner) : base(owner) { }

    /// <summary>Where the lower left corner is tied to, in fractions of the parent's rectangle.</summary>
    public Vector2 AnchorMin
    {
        get => anchorMin;
        set { if (anchorMin != value) { anchorMin = value; Resized(); } }
    }

    /// <summary>Where the upper right corner is tied to, in fractions of the parent's rectangle.</summary>
    public Vector2 AnchorMax
    {
        get => anchorMax;
        set { if (anchorMax != value) { anchorMax = value; Resized(); } }
    }

    /// <summary>The point of its own rectangle, in fractions, that is placed, and around which it turns and grows.</summary>
    public Vector2 Pivot
    {
        get => pivot;
        set { if (pivot != value) { pivot = value; Invalidate(); } }
    }

    /// <summary>From the anchors to the pivot.</summary>
    public Vector2 AnchoredPosition
    {
        get { Layouts.Settle(); return anchoredPosition; }
        set { if (anchoredPosition != value) { anchoredPosition = value; Invalidate(); } }
    }

    /// <summary>The size beyond the distance of the anchors: the whole size where the anchors are one point.</summary>
    public Vector2 SizeDelta
    {
        get { Layouts.Settle(); return sizeDelta; }
        set { if (sizeDelta != value) { sizeDelta = value; Resized(); } }
    }

    /// <summary>From the lower left anchor to the lower left corner.</summary>
    public Vector2 OffsetMin
    {
        get => AnchoredPosition - sizeDelta * pivot;
        set
        {
            var change = value - OffsetMin;
            AnchoredPosition += change * (Vector2.One - pivot);
            SizeDelta -= change;
        }
    }

    /// <summary>From the upper right anchor to the upper right corner.</summary>
    public Vector2 OffsetMax
    {
        get => AnchoredPosition + sizeDelta * (Vector2.One - pivot);
        set
        {
            var change = value - OffsetMax;
            AnchoredPosition += change * pivot;
            SizeDelta += change;
        }
    }

    public Vector2 Size
    {
        get
        {
            Layouts.Settle();
            return anchorMin == anchorMax ? sizeDelta : sizeDelta + (anchorMax - anchorMin) * ParentSize;
        }
    }

    /// <summary>The rectangle in its own coordinates, which begin at the pivot.</summary>
    public Rectangle Rect
    {
        get
        {
            var size = Size;
            return new(-pivot.X * size.X, -pivot.Y * size.Y, size.X, size.Y);
        }
    }

    /// <summary>Moves it from where it belongs, for a moment: a pressed button gives way without leaving its layout.</summary>
    internal Vector2 Shift
    {
        get => shift;
        set { if (shift != value) { shift = value; Invalidate(); } }
    }

    public override Vector3 LocalPosition
    {
        get => new(AnchorPoint + AnchoredPosition + shift, depth);
        set
        {
            if (depth != value.Z) { depth = value.Z; Invalidate(); }
            AnchoredPosition = new Vector2(value.X, value.Y) - AnchorPoint - shift;
        }
    }

    /// <summary>Changes the size on one axis (0 across, 1 up), whatever the anchors are.</summary>
    public void SetSize(int axis, float size)
    {
        float stretched = (anchorMax[axis] - anchorMin[axis]) * ParentSize[axis];
        var delta = SizeDelta;
        delta[axis] = size - stretched;
        SizeDelta = delta;
    }

    public void SetSize(Vector2 size) => SizeDelta = size - (anchorMax - anchorMin) * ParentSize;

    /// <summary>Fills the parent's rectangle but for these margins.</summary>
    public void Fill(float left = 0, float top = 0, float right = 0, float bottom = 0)
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        OffsetMin = new(left, bottom);
        OffsetMax = new(-right, -top);
    }

    /// <summary>Lower left, upper left, upper right and lower right corner in its own coordinates.</summary>
    public void GetLocalCorners(Span<Vector3> corners)
    {
        var rect = Rect;
        corners[0] = new(rect.X, rect.Y, 0);
        corners[1] = new(rect.X, rect.Y + rect.Height, 0);
        corners[2] = new(rect.X + rect.Width, rect.Y + rect.Height, 0);
        corners[3] = new(rect.X + rect.Width, rect.Y, 0);
    }

    /// <summary>Lower left, upper left, upper right and lower right corner in the world.</summary>
    public void GetWorldCorners(Span<Vector3> corners)
    {
        GetLocalCorners(corners);
        var toWorld = LocalToWorld;
        for (int i = 0; i < 4; i++) corners[i] = Vector3.Transform(corners[i], toWorld);
    }

    /// <summary>Whether a point of the world lies within the rectangle, seen from the front.</summary>
    public bool ContainsWorldPoint(Vector2 world)
    {
        var local = InverseTransformPoint(new(world, Position.Z));
        return Rect.Contains(new(local.X, local.Y));
    }

    Vector2 ParentSize => Parent is RectTransform parent ? parent.Size : Vector2.Zero;

    /// <summary>The anchors' point that belongs to the pivot, in the parent's coordinates.</summary>
    Vector2 AnchorPoint
    {
        get
        {
            if (Parent is not RectTransform parent) return Vector2.Zero;
            return (anchorMin + (anchorMax - anchorMin) * pivot - parent.pivot) * parent.Size;
        }
    }

    /// <summary>Tells everything whose size follows this rectangle, and moves what is anchored to it.</summary>
    void Resized()
    {
        Invalidate();
        TellResized();
        Layouts.ChildResized(this);
    }

    void TellResized()
    {
        var components = Object.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is IResizeListener listener) listener.OnRectResized();
        for (int i = 0; i < ChildCount; i++)
            if (GetChild(i) is RectTransform child && child.anchorMin != child.anchorMax) child.TellResized();
    }

    internal override void ParentChanged()
    {
        if (anchorMin != anchorMax) TellResized();
    }

    internal override void ChildrenChanged() => Layouts.ChildrenChanged(this);

    internal override void CopyPlacementFrom(Transform source)
    {
        base.CopyPlacementFrom(source);
        if (source is not RectTransform rect) return;
        anchorMin = rect.anchorMin;
        anchorMax = rect.anchorMax;
        pivot = rect.pivot;
        anchoredPosition = rect.anchoredPosition;
        sizeDelta = rect.sizeDelta;
        depth = rect.depth;
        Invalidate();
    }
}
