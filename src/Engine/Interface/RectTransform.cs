using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>
/// An interface rectangle, anchored to its parent's. Each side keeps its distance from an anchor, a fraction of the parent's
/// rectangle; if both anchors of an axis coincide, the size is fixed. Its own coordinates start at the pivot, with y pointing up.
/// All values are always up to date, even while a layout is pending.
/// </summary>
public sealed class RectTransform : Transform
{
    static readonly Vector2 middle = new(0.5f);

    Vector2 anchorMin = middle, anchorMax = middle, pivot = middle, anchoredPosition, sizeDelta = new(100), shift;
    float depth;

    internal RectTransform(SceneObject owner) : base(owner) { }

    /// <summary>Where the lower left corner is anchored, in fractions of the parent's rectangle.</summary>
    public Vector2 AnchorMin
    {
        get => anchorMin;
        set { if (anchorMin != value) { anchorMin = value; Resized(); } }
    }

    /// <summary>Where the upper right corner is anchored, in fractions of the parent's rectangle.</summary>
    public Vector2 AnchorMax
    {
        get => anchorMax;
        set { if (anchorMax != value) { anchorMax = value; Resized(); } }
    }

    /// <summary>The point of its own rectangle, in fractions, that is positioned, and around which it rotates and scales.</summary>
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

    /// <summary>The size minus the distance between the anchors: the whole size if the anchors coincide.</summary>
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

    /// <summary>The rectangle in its own coordinates, which start at the pivot.</summary>
    public Rectangle Rect
    {
        get
        {
            var size = Size;
            return new(-pivot.X * size.X, -pivot.Y * size.Y, size.X, size.Y);
        }
    }

    /// <summary>A temporary offset from where it belongs: a pressed button moves without affecting its layout.</summary>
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

    /// <summary>Changes the size along one axis (0 for width, 1 for height), whatever the anchors are.</summary>
    public void SetSize(int axis, float size)
    {
        float stretched = (anchorMax[axis] - anchorMin[axis]) * ParentSize[axis];
        var delta = SizeDelta;
        delta[axis] = size - stretched;
        SizeDelta = delta;
    }

    public void SetSize(Vector2 size) => SizeDelta = size - (anchorMax - anchorMin) * ParentSize;

    /// <summary>Fills the parent's rectangle except for these margins.</summary>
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

    Vector2 ParentSize => Parent is RectTransform parent ? parent.Size : Vector2.Zero;

    /// <summary>The point between the anchors that corresponds to the pivot, in the parent's coordinates.</summary>
    Vector2 AnchorPoint
    {
        get
        {
            if (Parent is not RectTransform parent) return Vector2.Zero;
            return (anchorMin + (anchorMax - anchorMin) * pivot - parent.pivot) * parent.Size;
        }
    }

    /// <summary>Notifies everything whose size depends on this rectangle, and moves whatever is anchored to it.</summary>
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

    internal bool IsLayoutDue;

    /// <summary>Puts the rectangle at a distance from its parent's left (axis 0) or upper (axis 1) edge.</summary>
    internal void PlaceByLayout(int axis, float start, float size)
    {
        if (anchorMin != Vector2.UnitY || anchorMax != Vector2.UnitY)
        {
            var before = Size;      // the other axis keeps its size until its turn comes
            AnchorMin = AnchorMax = Vector2.UnitY;
            SizeDelta = before;
        }
        var extent = sizeDelta;
        extent[axis] = size;
        SizeDelta = extent;
        var place = anchoredPosition;
        place[axis] = axis == 0 ? start + size * pivot.X : -start - size * (1 - pivot.Y);
        AnchoredPosition = place;
    }

    static readonly Dictionary<string, Vector2> places = new()
    {
        ["top-left"] = new(0, 1), ["top"] = new(0.5f, 1), ["top-right"] = new(1, 1),
        ["left"] = new(0, 0.5f), ["center"] = new(0.5f, 0.5f), ["right"] = new(1, 0.5f),
        ["bottom-left"] = new(0, 0), ["bottom"] = new(0.5f, 0), ["bottom-right"] = new(1, 0),
    };

    static readonly string[] spans =
        ["fill", "row-top", "row-center", "row-bottom", "column-left", "column-center", "column-right", "anchors"];

    /// <summary>
    /// Places the rectangle as templates describe it. Its pivot stays as it is: the side named first is what is placed.
    /// <list type="bullet">
    /// <item><c>top 0 -220 160x80</c>: its upper edge 220 below the parent's, 160 wide, 80 high. Likewise left, center …</item>
    /// <item><c>fill</c>, <c>fill 24</c>, <c>fill LEFT TOP RIGHT BOTTOM</c>: as large as the parent, minus margins.</item>
    /// <item><c>row-top LEFT Y RIGHT HEIGHT</c> (row-center, row-bottom): as wide as the parent, minus margins.</item>
    /// <item><c>column-left TOP X BOTTOM WIDTH</c> (column-center, column-right): as high as the parent, minus margins.</item>
    /// <item><c>anchors X0 Y0 X1 Y1</c> with four optional margins: between fractions of the parent.</item>
    /// </list>
    /// </summary>
    /// <exception cref="ContentException">The description can't be read; the message says how it is written.</exception>
    public void Place(string description)
    {
        var words = description.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        if (words.Length == 0)
            throw new ContentException("The rectangle is empty. Write, for example, \"center 0 0 200x100\" or \"fill\".");
        string kind = words[0];
        if (places.TryGetValue(kind, out var place)) { PlaceAt(place, words, description); return; }
        if (!spans.Contains(kind))
            throw new ContentException($"\"{kind}\" isn't a rectangle's position.{NearestName.Suggest(kind, places.Keys.Concat(spans))}");
        var n = words[1..].Select(word => Number(word, description)).ToArray();
        if (kind is "fill")
        {
            if (n.Length is not (0 or 1 or 4)) throw Unreadable(description, "fill, fill MARGIN or fill LEFT TOP RIGHT BOTTOM");
            if (n.Length == 0) Fill();
            else if (n.Length == 1) Fill(n[0], n[0], n[0], n[0]);
            else Fill(n[0], n[1], n[2], n[3]);
        }
        else if (kind is "anchors")
        {
            if (n.Length is not (4 or 8))
                throw Unreadable(description, "anchors X0 Y0 X1 Y1 LEFT TOP RIGHT BOTTOM, the last four optional");
            AnchorMin = new(n[0], n[1]);
            AnchorMax = new(n[2], n[3]);
            OffsetMin = n.Length == 8 ? new(n[4], n[7]) : Vector2.Zero;
            OffsetMax = n.Length == 8 ? new(-n[6], -n[5]) : Vector2.Zero;
        }
        else if (kind.StartsWith("row-", StringComparison.Ordinal))
        {
            if (n.Length != 4) throw Unreadable(description, $"{kind} LEFT Y RIGHT HEIGHT");
            float at = kind is "row-top" ? 1 : kind is "row-center" ? 0.5f : 0;
            AnchorMin = new(0, at);
            AnchorMax = new(1, at);
            OffsetMin = new(n[0], n[1] - at * n[3]);
            OffsetMax = new(-n[2], n[1] + (1 - at) * n[3]);
        }
        else
        {
            if (n.Length != 4) throw Unreadable(description, $"{kind} TOP X BOTTOM WIDTH");
            float at = kind is "column-right" ? 1 : kind is "column-center" ? 0.5f : 0;
            AnchorMin = new(at, 0);
            AnchorMax = new(at, 1);
            OffsetMin = new(n[1] - at * n[3], n[2]);
            OffsetMax = new(n[1] + (1 - at) * n[3], -n[0]);
        }
    }

    void PlaceAt(Vector2 place, string[] words, string description)
    {
        var size = words.Length == 4 ? words[3].Split('x') : [];
        if (size.Length != 2) throw Unreadable(description, $"{words[0]} X Y WIDTHxHEIGHT");
        var extent = new Vector2(Number(size[0], description), Number(size[1], description));
        AnchorMin = AnchorMax = place;
        SizeDelta = extent;
        AnchoredPosition = new Vector2(Number(words[1], description), Number(words[2], description)) + (pivot - place) * extent;
    }

    static float Number(string word, string description) =>
        float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out float number) && float.IsFinite(number)
            ? number
            : throw new ContentException($"\"{word}\" in the rectangle \"{description}\" isn't a number.");

    static ContentException Unreadable(string description, string form) =>
        new($"The rectangle \"{description}\" is unclear. Write {form}.");
}
