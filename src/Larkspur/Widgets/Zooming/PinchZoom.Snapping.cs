using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

public sealed partial class PinchZoom
{
    Vector3? snapToDestination;

    // 0 stands for no zoom to reach, or none to return to.
    float snapToZoom, zoomBeforeSnapping;

    public bool IsSnapping() => snapToDestination != null || snapToZoom != 0;

    /// <summary>Sends the view to a place and a zoom; the player's input waits meanwhile.</summary>
    /// <param name="zoom">0 keeps the present zoom.</param>
    public void StartSnappingTo(Vector3? position, float zoom)
    {
        zoomBeforeSnapping = CurrentZoom;
        snapToDestination = position;
        snapToZoom = zoom;
    }

    /// <summary>Returns to the zoom from before the last <see cref="StartSnappingTo"/>, once.</summary>
    public void RestorePreSnapZoom(Vector3? position)
    {
        snapToDestination = position;
        snapToZoom = zoomBeforeSnapping;
        zoomBeforeSnapping = 0;
    }

    void Snap()
    {
        if (snapToDestination is { } destination)
        {
            var offset = childCamera.WorldToViewport(destination) - new Vector2(0.5f);
            if (offset.LengthSquared() < snapToThreshold) snapToDestination = null;
            else Transform.Position += ToWorld(offset) * snapToPanSpeed;
        }
        if (snapToZoom == 0) return;
        float missing = snapToZoom - CurrentZoom;
        if (MathF.Abs(missing) > snapToZoomSpeed)
        {
            CurrentZoom += MathF.CopySign(snapToZoomSpeed, missing);
            return;
        }
        CurrentZoom = snapToZoom;
        snapToZoom = 0;
    }
}
