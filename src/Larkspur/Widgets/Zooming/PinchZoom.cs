using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

/// <summary>
/// Lets the player move a view: one finger or the mouse drags it, two fingers zoom and drag, and it glides when released. Code can
/// send it to a position. All speeds are per frame.
/// </summary>
public sealed partial class PinchZoom : Component
{
    static PinchZoom? instance;

    [Authored] Camera childCamera = null!;
    [Authored] PanPlanes panPlane = PanPlanes.LocalXZRelative;

    /// <summary>How far the view moves relative to the finger, horizontally and vertically.</summary>
    [Authored] Vector2 panSpeed = new(1, 2);

    /// <summary>The fraction of its speed that a glide keeps from one frame to the next.</summary>
    [Authored] float panDecelRate = 0.85f, zoomDecelRate = 0.85f;

    [Authored] float minZoom = 12, maxZoom = 30;
    [Authored] float snapToPanSpeed = 10, snapToZoomSpeed = 1, snapToThreshold = 0.001f;

    CameraLimits panLimits = new() { left = float.MinValue, right = float.MaxValue, top = float.MinValue, bottom = float.MaxValue };

    public static PinchZoom? Instance => instance.OrNull();

    /// <summary>How many components are blocking the player's input.</summary>
    [NotAuthored] public int inputBlockers { get; set; }

    /// <summary>Half the height of the view.</summary>
    [NotAuthored]
    public float CurrentZoom
    {
        get => childCamera.OrthographicSize;
        set => childCamera.OrthographicSize = value;
    }

    public void BlockInput() => inputBlockers++;

    public void UnblockInput() => inputBlockers = Math.Max(inputBlockers - 1, 0);

    public void SetEnabled(bool enable) => Enabled = enable;

    public void SetCameraLimits(CameraLimits limits, bool overrideOnly = false) => panLimits = limits;

    public Vector3 LimitPos(Vector3 position) => new(
        Math.Clamp(position.X, panLimits.left, panLimits.right), position.Y, Math.Clamp(position.Z, panLimits.top, panLimits.bottom));

    /// <summary>Stops every glide.</summary>
    public void Reset()
    {
        ResetPanMomentum();
        ResetZoomMomentum();
    }

    protected override void Awake()
    {
        if (instance != null) throw new InvalidOperationException("Singleton instance already exists");
        instance = this;
        Reset();
    }

    protected override void OnDestroy()
    {
        if (ReferenceEquals(instance, this)) instance = null;
    }

    protected override void Update()
    {
        if (IsSnapping())
        {
            Snap();
            return;
        }
        int touches = CountTouches();
        UpdateTouchZooming(touches);
        UpdateOneFingerPanning(touches);
    }

    /// <summary>A held mouse button counts as a finger.</summary>
    static int CountTouches()
    {
        int count = 0;
        for (int i = 0; i < Input.Touches.Count; i++)
            if (!Input.Touches[i].HasEnded) count++;
        return count > 0 ? count : Input.IsPointerHeld() ? 1 : 0;
    }

    /// <summary>Moves the view by a distance in screen pixels.</summary>
    void Pan(Vector2 pixels)
    {
        float unitsPerPixel = CurrentZoom / Screen.Height * 2;
        var move = panSpeed * pixels * unitsPerPixel;
        panMoves.Add(MoveWithinLimits(ToWorld(move)));
    }

    /// <summary>Converts a direction in the view's plane to world space.</summary>
    Vector3 ToWorld(Vector2 move) =>
        Vector3.TransformNormal(panPlane == PanPlanes.LocalXZRelative ? new(move.X, 0, move.Y) : new(move, 0), Transform.LocalToWorld);

    /// <returns>How far it actually moved.</returns>
    Vector3 MoveWithinLimits(Vector3 move)
    {
        var before = Transform.Position;
        Transform.Position = LimitPos(before + move);
        return Transform.Position - before;
    }

    public struct CameraLimits
    {
        public float left, right, top, bottom;
    }

    /// <summary>The ground, seen from above, or an upright scene, seen from the front.</summary>
    public enum PanPlanes { LocalXZRelative, LocalXYRelative }

    public enum TouchStates { None, Down, RecentlyUp }
}

/// <summary>Keeps the player from moving the view while this is enabled.</summary>
public sealed class PinchZoomLock : Component
{
    PinchZoom? blocked;

    protected override void OnEnable()
    {
        blocked = PinchZoom.Instance;
        blocked?.BlockInput();
    }

    protected override void OnDisable()
    {
        blocked.OrNull()?.UnblockInput();
        blocked = null;
    }
}
