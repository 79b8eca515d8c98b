namespace Larkspur.Widgets;

public sealed partial class PinchZoom
{
    public struct CameraLimits
    {
        public float left, right, top, bottom;
    }
}
