using System.Numerics;

namespace Engine;

/// <summary>
/// Scales down a fixed-size group that doesn't fit its parent, such as a window with a character beside it on a narrow screen. Its
/// rectangle should be centred.
/// </summary>
[NeedsRect]
public sealed class ScaleToFit : Component
{
    /// <summary>Space to leave free on each side, in the parent's units.</summary>
    public Vector2 Margin = new(24);

    /// <summary>The maximum scale, where there is room.</summary>
    public float Largest = 1;

    protected internal override void OnEnable() => Fit();

    protected internal override void LateUpdate() => Fit();

    void Fit()
    {
        if (Object.Rect is not { Parent: RectTransform parent } own) return;
        Vector2 room = parent.Size - 2 * Margin, size = own.Size;
        if (size.X <= 0 || size.Y <= 0 || room.X <= 0 || room.Y <= 0) return;
        own.LocalScale = new(Math.Min(Largest, Math.Min(room.X / size.X, room.Y / size.Y)));
    }
}
