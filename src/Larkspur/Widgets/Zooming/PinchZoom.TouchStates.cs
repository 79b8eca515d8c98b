namespace Larkspur.Widgets;

public sealed partial class PinchZoom
{
    public enum TouchStates { None, Down, RecentlyUp }
}
