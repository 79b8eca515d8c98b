namespace Larkspur.Widgets;

public partial class SuperButton
{
    /// <summary>How a button that doesn't answer looks: dimmed, or replaced by other objects.</summary>
    public enum DisableTypes { None, CanvasGroupAlpha, HierarchySwap }
}
