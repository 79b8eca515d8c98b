using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

public sealed partial class PinchZoom
{
    /// <summary>Below this squared speed a glide has ended.</summary>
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

    /// <summary>Lets the view glide on.</summary>
    /// <param name="velocityOverride">The way of a frame in the view's own space; without it, that of the last drag.</param>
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
}
