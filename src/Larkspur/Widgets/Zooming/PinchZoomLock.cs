using Engine;

namespace Larkspur.Widgets;

/// <summary>Keeps the player from moving the view while this is on.</summary>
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
