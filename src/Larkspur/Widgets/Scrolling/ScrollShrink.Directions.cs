namespace Larkspur.Widgets;

public sealed partial class ScrollShrink
{
    public enum Directions { Horizontal, Vertical }
}
