using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

public sealed partial class PinchZoom
{
    const float SlowestZoom = 0.001f;

    readonly RecentMoves zoomMoves = new();
    TouchStates touchStateTwoFingers;
    (Vector2 First, Vector2 Second)? oldTouchPositions;
    Vector2 oldTouchMidPos;
    float aveZoomVel;

    void UpdateTouchZooming(int touches)
    {
        if (touches != 2 || inputBlockers > 0)
        {
            if (touchStateTwoFingers == TouchStates.RecentlyUp) GlideZoom();
            else if (touchStateTwoFingers == TouchStates.Down)
            {
                aveZoomVel = zoomMoves.Average.X;
                touchStateTwoFingers = TouchStates.RecentlyUp;
            }
            return;
        }
        var now = ReadTwoTouches();
        if (touchStateTwoFingers != TouchStates.Down)
        {
            panMoves.Clear();
            ResetZoomMomentum();
            touchStateTwoFingers = TouchStates.Down;
        }
        if (oldTouchPositions is not { } old) oldTouchMidPos = (now.First + now.Second) / 2;
        else
        {
            // Two touches at one point have no distance that could grow or shrink.
            float distance = Vector2.Distance(now.First, now.Second), oldDistance = Vector2.Distance(old.First, old.Second);
            if (distance <= 0) return;
            // The view follows the middle of the fingers one frame late.
            var middle = (old.First + old.Second) / 2;
            Pan(oldTouchMidPos - middle);
            oldTouchMidPos = middle;
            if (oldDistance > 0) zoomMoves.Add(new(Zoom(CurrentZoom * oldDistance / distance), 0, 0));
        }
        oldTouchPositions = now;
    }

    static (Vector2 First, Vector2 Second) ReadTwoTouches()
    {
        Vector2? first = null;
        foreach (var touch in Input.Touches)
        {
            if (touch.HasEnded) continue;
            if (first is { } found) return (found, touch.Position);
            first = touch.Position;
        }
        throw new InvalidOperationException("There are no two touches.");
    }

    /// <returns>How much the zoom changed within its limits.</returns>
    float Zoom(float to)
    {
        float before = CurrentZoom;
        CurrentZoom = Math.Clamp(to, minZoom, maxZoom);
        return CurrentZoom - before;
    }

    void GlideZoom()
    {
        aveZoomVel *= zoomDecelRate;
        Zoom(CurrentZoom + aveZoomVel);
        if (MathF.Abs(aveZoomVel) < SlowestZoom) ResetZoomMomentum();
    }

    void ResetZoomMomentum()
    {
        zoomMoves.Clear();
        aveZoomVel = 0;
        oldTouchPositions = null;
        draggedFrom = null;
        touchStateTwoFingers = TouchStates.None;
    }
}
