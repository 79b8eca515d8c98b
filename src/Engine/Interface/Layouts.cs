namespace Engine;

/// <summary>
/// Places the children of layout groups whose content changed: once a frame, or as soon as somebody asks for a place that
/// depends on it. Where nothing changed, nothing is done.
/// </summary>
public static class Layouts
{
    public static void Step() => Settle();

    /// <summary>Does what is due now, so that whoever asks for a place or size gets the final one.</summary>
    internal static void Settle() { }

    internal static void ChildResized(RectTransform child) { }

    internal static void ChildrenChanged(RectTransform parent) { }
}
