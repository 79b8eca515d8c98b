using System.Numerics;

namespace Engine;

/// <summary>Finds what lies under a point of the screen: the reverse of drawing.</summary>
static class Canvases
{
    static readonly List<Canvas> roots = [];
    static readonly Comparison<Canvas> topmostFirst = static (left, right) => -CompareDrawing(left, right);

    /// <summary>The topmost object under the pointer, and the camera that shows it.</summary>
    public static SceneObject? HitTest(Vector2 screen, out Camera? camera)
    {
        roots.Clear();
        for (int i = 0; i < Canvas.All.Count; i++)
            if (Canvas.All[i] is { TakesInput: true, IsRoot: true } canvas) roots.Add(canvas);
        roots.Sort(topmostFirst);
        foreach (var canvas in roots)
        {
            camera = canvas.Viewer;
            var world = ToWorld(screen, camera);
            if (IsCutOff(canvas.Object, world) || Hit(canvas.Object, world, BlocksPointerAbove(canvas.Object), canvas) is not { } hit)
                continue;
            roots.Clear();
            return hit;
        }
        roots.Clear();
        camera = null;
        return null;
    }

    /// <summary>Without a camera, the screen shows a height of ten units around the world's origin.</summary>
    public static Vector3 ToWorld(Vector2 screen, Camera? camera)
    {
        if (camera != null) return camera.ScreenToWorld(screen);
        var fromMiddle = screen - new Vector2(Screen.Width, Screen.Height) / 2;
        return new(fromMiddle * (10f / Screen.Height), 0);
    }

    static SceneObject? Hit(SceneObject at, Vector3 world, bool blocksPointer, Canvas canvas)
    {
        // An object scaled to nothing can't be hit; in its own space, every point would be at its pivot.
        if (!at.ActiveInHierarchy || at.Transform.LocalScale is { X: 0 } or { Y: 0 }) return null;
        var components = at.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (!components[i].IsActiveAndEnabled) continue;
            if (components[i] is CanvasGroup group) blocksPointer = group.BlocksPointer && (blocksPointer || group.IgnoresParentGroups);
            else if (components[i] is RectMask mask && !mask.Area.Contains(In(at.Transform, world))) return null;
            else if (components[i] is Canvas nested && nested != canvas && (nested.OverridesSorting || !nested.TakesInput)) return null;
        }
        for (int i = at.Transform.ChildCount - 1; i >= 0; i--)
            if (Hit(at.Transform.GetChild(i).Object, world, blocksPointer, canvas) is { } below) return below;
        if (!blocksPointer) return null;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is IHitTarget target && components[i].IsActiveAndEnabled && target.IsHit(In(at.Transform, world))) return at;
        return null;
    }

    static Vector2 In(Transform space, Vector3 world)
    {
        var local = space.InverseTransformPoint(world with { Z = space.Position.Z });
        return new(local.X, local.Y);
    }

    static bool IsCutOff(SceneObject canvas, Vector3 world)
    {
        for (var above = canvas.Transform.Parent; above != null; above = above.Parent)
            if (above.Object.GetComponent<RectMask>() is { IsActiveAndEnabled: true } mask && !mask.Area.Contains(In(above, world)))
                return true;
        return false;
    }

    static bool BlocksPointerAbove(SceneObject canvas)
    {
        for (var above = canvas.Transform.Parent; above != null; above = above.Parent)
        {
            if (above.Object.GetComponent<CanvasGroup>() is not { IsActiveAndEnabled: true } group) continue;
            if (!group.BlocksPointer) return false;
            if (group.IgnoresParentGroups) return true;
        }
        return true;
    }

    /// <summary>Negative when <paramref name="left"/> is drawn before, and so below, <paramref name="right"/>.</summary>
    static int CompareDrawing(Canvas left, Canvas right)
    {
        if (ReferenceEquals(left, right)) return 0;
        int order = (left.Viewer?.Order ?? 0).CompareTo(right.Viewer?.Order ?? 0);
        if (order == 0) order = (int)left.SortingLayer - (int)right.SortingLayer;
        if (order == 0) order = left.SortingOrder.CompareTo(right.SortingOrder);
        if (order == 0) order = -left.Transform.Position.Z.CompareTo(right.Transform.Position.Z);    // farthest first
        return order != 0 ? order : ComparePlace(left.Transform, right.Transform);
    }

    /// <summary>Compares places in the tree: parents before children, then sibling by sibling.</summary>
    static int ComparePlace(Transform left, Transform right)
    {
        int leftDepth = Depth(left), rightDepth = Depth(right), deeper = leftDepth.CompareTo(rightDepth);
        for (; leftDepth > rightDepth; leftDepth--) left = left.Parent!;
        for (; rightDepth > leftDepth; rightDepth--) right = right.Parent!;
        if (ReferenceEquals(left, right)) return deeper;
        while (!ReferenceEquals(left.Parent, right.Parent)) (left, right) = (left.Parent!, right.Parent!);
        if (left.Parent is null && left.Object.Scene != right.Object.Scene)
            return Place(left.Object.Scene).CompareTo(Place(right.Object.Scene));
        return left.SiblingIndex.CompareTo(right.SiblingIndex);
    }

    static int Depth(Transform at)
    {
        int depth = 0;
        for (; at.Parent is { } parent; at = parent) depth++;
        return depth;
    }

    /// <summary>Persistent objects are drawn last.</summary>
    static int Place(Scene? scene)
    {
        for (int i = 0; i < Scenes.Loaded.Count; i++)
            if (ReferenceEquals(Scenes.Loaded[i], scene)) return i;
        return int.MaxValue;
    }
}
