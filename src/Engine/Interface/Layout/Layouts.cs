namespace Engine;

/// <summary>
/// Arranges the children of layout groups and fits containers to their content: once a frame, or as soon as a position or size is
/// read. Only what has changed is laid out again.
/// </summary>
public static class Layouts
{
    // A label that changes its own text each time it is measured would keep the layout busy for ever.
    const int MostRounds = 16;

    static readonly List<RectTransform> due = [], current = [];

    /// <summary>True while a layout is moving rectangles.</summary>
    internal static bool IsArranging { get; private set; }

    internal static void Step()
    {
        Canvas.FitAll();
        Settle();
    }

    /// <summary>Requests a new layout around a rectangle, because its content or the size it would like has changed.</summary>
    public static void Request(RectTransform rect)
    {
        if (!rect.Object.ActiveInHierarchy) return;     // its components ask again when they are enabled
        while (rect.Parent is RectTransform parent && GroupOf(parent) != null) rect = parent;
        if (rect.IsLayoutDue) return;
        rect.IsLayoutDue = true;
        due.Add(rect);
    }

    /// <summary>Lays out a rectangle and everything below it immediately, whether or not anything has changed.</summary>
    public static void Rebuild(RectTransform rect)
    {
        Request(rect);
        Settle();
    }

    /// <summary>Performs pending layouts now, so that whoever reads a position or size gets the final one.</summary>
    internal static void Settle()
    {
        if (due.Count > 0 && !IsArranging && MainThread.IsCurrent) ArrangeDue();     // other threads read only templates
    }

    static void ArrangeDue()
    {
        IsArranging = true;
        try
        {
            for (int round = 0; due.Count > 0; round++)
            {
                if (round == MostRounds)
                {
                    EngineLog.Error(
                        $"The layout of \"{due[0].Object.Name}\" asks for another layout each time and was stopped.", due[0].Object);
                    foreach (var rect in due) rect.IsLayoutDue = false;
                    due.Clear();
                    return;
                }
                current.AddRange(due);
                due.Clear();
                foreach (var rect in current) rect.IsLayoutDue = false;
                foreach (var rect in current)
                {
                    if (rect.Object.IsDestroyed) continue;
                    try
                    {
                        // Heights may depend on widths, as with text, so all widths come first.
                        Arrange(rect, 0);
                        Arrange(rect, 1);
                    }
                    catch (Exception error) { EngineLog.Exception(error, rect.Object); }
                }
                current.Clear();
            }
        }
        finally
        {
            current.Clear();
            IsArranging = false;
        }
    }

    static void Arrange(RectTransform rect, int axis)
    {
        if (!rect.Object.ActiveInHierarchy) return;
        var components = rect.Object.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is ILayoutFitter fitter && components[i].IsActiveAndEnabled) fitter.FitSelf(axis);
        for (int i = 0; i < components.Count; i++)
            if (components[i] is LayoutGroup { IsActiveAndEnabled: true } group) group.Arrange(axis);
        for (int i = 0; i < rect.ChildCount; i++)
            if (rect.GetChild(i) is RectTransform child) Arrange(child, axis);
    }

    internal static LayoutGroup? GroupOf(RectTransform rect)
    {
        var components = rect.Object.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is LayoutGroup { IsActiveAndEnabled: true } group) return group;
        return null;
    }

    internal static void ChildResized(RectTransform child)
    {
        if (!IsArranging && child.Parent is RectTransform parent && GroupOf(parent) != null) Request(parent);
    }

    internal static void ChildrenChanged(RectTransform parent)
    {
        if (GroupOf(parent) != null) Request(parent);
    }

    internal static void Reset()
    {
        foreach (var rect in due) rect.IsLayoutDue = false;
        due.Clear();
    }
}

/// <summary>A component that sets the size of its own rectangle, before anything below it is placed.</summary>
public interface ILayoutFitter
{
    /// <param name="axis">0 for width, 1 for height; widths are settled before heights are requested.</param>
    void FitSelf(int axis);

    /// <summary>The size that it will give its rectangle; null when it leaves that axis alone.</summary>
    float? FittedSize(int axis);
}

/// <summary>
/// A component that is told when its object's rectangle may have been resized. The call comes in the middle of the change, so make a
/// note and do the work later.
/// </summary>
public interface IResizeListener
{
    void OnRectResized();
}
