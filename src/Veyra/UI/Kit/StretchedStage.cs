using System.Numerics;

namespace Veyra.UI;

/// <summary>
/// Fills its parent, but never shrinks below its authored size: in a narrower or lower parent it is scaled down instead. Anything
/// anchored to its sides thus spreads out in a wide or tall window, and is never squeezed.
/// </summary>
public sealed class StretchedStage : Component
{
    Vector2 leastSize;

    protected override void Awake() => leastSize = Object.Rect!.Size;

    protected override void OnEnable() => Fit();

    protected override void LateUpdate() => Fit();

    void Fit()
    {
        if (Object.Rect is not { Parent: RectTransform { Size: { X: > 0, Y: > 0 } room } } own) return;
        float scale = Math.Min(room.X / leastSize.X, room.Y / leastSize.Y);
        own.LocalScale = new(scale);
        own.SetSize(room / scale);
    }
}
