using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

public sealed partial class PinchZoom
{
    /// <summary>A glide ends below this squared speed.</summary>
    const float SlowestGlide = 0.01f;

    readonly RecentMoves panMoves = new();
    TouchStates touchStateOneFinger;
    Vector2? draggedFrom;
    Vector3 avePanVel;

    void UpdateOneFingerPanning(int touches)
    {
        switch (touchStateOneFinger)
        {
            case TouchStates.None:
                if (inputBlockers == 0 && touches == 1 && Input.WasPointerPressed()) BeginDrag();
                break;
            case TouchStates.Down:
                if (!Input.IsPointerHeld() || inputBlockers > 0) StartPanMomentum();
                else if (touches == 1)
                {
                    var position = Input.PointerPosition;
                    Pan((draggedFrom ?? position) - position);
                    draggedFrom = position;
                }
                break;
            case TouchStates.RecentlyUp:
                if (Input.WasPointerPressed()) BeginDrag(); else Glide();
                break;
            default:
                throw new InvalidOperationException($"Unhandled One Finger state {touchStateOneFinger}");
        }
    }

    void BeginDrag()
    {
        ResetPanMomentum();
        touchStateOneFinger = TouchStates.Down;
    }

    /// <summary>Starts a glide.</summary>
    /// <param name="velocityOverride">The movement per frame in the view's own space; if null, that of the last drag.</param>
    public void StartPanMomentum(Vector3? velocityOverride = null)
    {
        avePanVel = velocityOverride is { } velocity ? Vector3.TransformNormal(velocity, Transform.LocalToWorld) : panMoves.Average;
        touchStateOneFinger = TouchStates.RecentlyUp;
    }

    void Glide()
    {
        avePanVel *= panDecelRate;
        MoveWithinLimits(avePanVel);
        if (avePanVel.LengthSquared() < SlowestGlide) ResetPanMomentum();
    }

    void ResetPanMomentum()
    {
        draggedFrom = null;
        oldTouchPositions = null;
        panMoves.Clear();
        avePanVel = default;
        touchStateOneFinger = TouchStates.None;
    }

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

    Vector3? snapToDestination;

    // 0 means that there is no zoom to reach or to return to.
    float snapToZoom, zoomBeforeSnapping;

    public bool IsSnapping() => snapToDestination != null || snapToZoom != 0;

    /// <summary>Moves the view to a position and a zoom; the player's input is ignored meanwhile.</summary>
    /// <param name="zoom">0 keeps the current zoom.</param>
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

/// <summary>The last ten movements of a gesture, which determine its glide. Only those since the ring buffer last wrapped count.</summary>
sealed class RecentMoves
{
    readonly Vector3[] moves = new Vector3[10];
    int saved;

    public void Add(Vector3 move)
    {
        moves[saved] = move;
        saved = (saved + 1) % moves.Length;
    }

    public Vector3 Average
    {
        get
        {
            var sum = Vector3.Zero;
            for (int i = 0; i < saved; i++) sum += moves[i];
            return saved == 0 ? default : sum / saved;
        }
    }

    public void Clear() => saved = 0;
}
