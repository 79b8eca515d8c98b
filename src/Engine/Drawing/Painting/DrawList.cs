namespace Engine;

/// <summary>Everything there is to draw, in drawing order. Refilled each frame, reusing its memory.</summary>
sealed class DrawList
{
    readonly record struct Item(Component Drawn, SortingLayer Layer, int Order, float Depth, int Place);

    static readonly Comparison<Item> byDrawingOrder = Compare;

    readonly List<Item> items = [];
    readonly List<SpriteMask> masks = [];

    /// <summary>Collects everything enabled in all loaded scenes.</summary>
    public void CollectScenes()
    {
        Clear();
        for (int i = 0; i < Scenes.Loaded.Count; i++) CollectRoots(Scenes.Loaded[i]);
        CollectRoots(Scenes.Persistent);
        // A canvas with its own sorting order is drawn separately from the canvas around it.
        for (int i = 0; i < Canvas.All.Count; i++)
            if (Canvas.All[i].IsApart) Add(Canvas.All[i], Canvas.All[i].SortingLayer, Canvas.All[i].SortingOrder);
        Sort();
    }

    /// <summary>Collects the visuals of an object and of everything below it.</summary>
    public void CollectTree(SceneObject root, Visual? except = null)
    {
        Clear();
        Collect(root, root, except);
        Sort();
    }

    void CollectRoots(Scene scene)
    {
        for (int i = 0; i < scene.Roots.Count; i++) Collect(scene.Roots[i], null, null);
    }

    void Clear()
    {
        items.Clear();
        masks.Clear();
    }

    void Collect(SceneObject at, SceneObject? top, Visual? except)
    {
        if (!at.ActiveInHierarchy) return;
        var components = at.Components;
        if (!ReferenceEquals(at, top))
            for (int i = 0; i < components.Count; i++)
                if (components[i] is SortingGroup { IsActiveAndEnabled: true } group)
                {
                    group.Members.CollectTree(at);
                    Add(group, group.SortingLayer, group.SortingOrder);
                    return;
                }
        for (int i = 0; i < components.Count; i++)
        {
            var component = components[i];
            if (!component.IsActiveAndEnabled) continue;
            if (component is SpriteMask mask) masks.Add(mask);
            if (component is not Visual visual || ReferenceEquals(visual, except)) continue;
            Add(visual, visual.SortingLayer, visual.SortingOrder);
            if (visual.PaintsTree) return;
        }
        var transform = at.Transform;
        for (int i = 0; i < transform.ChildCount; i++) Collect(transform.GetChild(i).Object, top, except);
    }

    void Add(Component drawn, SortingLayer layer, int order) =>
        items.Add(new(drawn, layer, order, drawn.Transform.LocalToWorld.M43, items.Count));

    void Sort()
    {
        for (int i = 1; i < items.Count; i++)
        {
            if (Compare(items[i - 1], items[i]) <= 0) continue;
            items.Sort(byDrawingOrder);
            return;
        }
    }

    static int Compare(Item left, Item right)
    {
        if (left.Layer != right.Layer) return left.Layer < right.Layer ? -1 : 1;
        if (left.Order != right.Order) return left.Order < right.Order ? -1 : 1;
        if (left.Depth != right.Depth) return left.Depth > right.Depth ? -1 : 1;     // farthest first
        return left.Place.CompareTo(right.Place);
    }

    /// <summary>Encloses everything whose bounds are known, in another space.</summary>
    public Rectangle FindBounds(in System.Numerics.Matrix4x4 fromWorld)
    {
        Rectangle? all = null;
        foreach (var item in items)
        {
            var own = item.Drawn is SortingGroup group
                ? group.Members.FindBounds(fromWorld)
                : ((Visual)item.Drawn).WorldBounds?.Transform(fromWorld);
            if (own is { IsEmpty: false } known) all = all?.Union(known) ?? known;
        }
        return all ?? default;
    }

    public void Paint(Painter painter) => Paint(painter, masks);

    /// <param name="around">The masks of the enclosing list, which apply here too unless this list has its own.</param>
    void Paint(Painter painter, List<SpriteMask> around)
    {
        var active = masks.Count > 0 ? masks : around;
        bool collects = false;
        for (int i = 0; i < items.Count; i++)
        {
            var drawn = items[i].Drawn;
            var visual = drawn as Visual;
            if (visual != null && (visual.Object.Layer & painter.Layers) == 0) continue;
            // Consecutive visuals that show only inside masks are cut together.
            bool isInside = visual is { MaskInteraction: MaskInteraction.VisibleInsideMask };
            if (collects && !isInside)
            {
                Cut(painter, active, keepsInside: true);
                collects = false;
            }
            if (visual is null) ((SortingGroup)drawn).Members.Paint(painter, active);
            else if (isInside)
            {
                if (active.Count == 0) continue;
                if (!collects) BeginInside(painter, active);
                collects = true;
                painter.PaintOne(visual);
            }
            else if (visual.MaskInteraction == MaskInteraction.VisibleOutsideMask && IsTouched(visual, active))
            {
                painter.Enter(visual.Transform);
                painter.BeginMask(visual.LocalBounds);
                painter.PaintOne(visual);
                Cut(painter, active, keepsInside: false);
            }
            else painter.PaintOne(visual);
        }
        if (collects) Cut(painter, active, keepsInside: true);
    }

    /// <summary>With a single mask, nothing outside it is kept, so only its bounds need to be collected.</summary>
    static void BeginInside(Painter painter, List<SpriteMask> masks)
    {
        if (masks is not [{ Sprite: { } only } mask])
        {
            painter.BeginMask();
            return;
        }
        painter.Enter(mask.Transform);
        painter.BeginMask(only.Bounds);
    }

    /// <summary>Most visuals that masks could hide are nowhere near them, and are drawn as usual.</summary>
    static bool IsTouched(Visual visual, List<SpriteMask> masks)
    {
        if (masks.Count == 0) return false;
        if (visual.WorldBounds is not { } bounds) return true;
        foreach (var mask in masks)
            if (mask.Sprite != null && mask.Sprite.Bounds.Transform(mask.Transform.LocalToWorld).Overlaps(bounds)) return true;
        return false;
    }

    static void Cut(Painter painter, List<SpriteMask> masks, bool keepsInside)
    {
        painter.BeginCut(keepsInside);
        foreach (var mask in masks)
        {
            if (mask.Sprite == null) continue;
            painter.Enter(mask.Transform);
            painter.DrawSprite(mask.Sprite, mask.Sprite.Bounds, Color.White);
        }
        painter.EndCut();
    }
}
