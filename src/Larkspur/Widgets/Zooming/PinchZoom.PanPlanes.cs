namespace Larkspur.Widgets;

public sealed partial class PinchZoom
{
    /// <summary>The ground, seen from above, or an upright scene, seen from the front.</summary>
    public enum PanPlanes { LocalXZRelative, LocalXYRelative }
}
