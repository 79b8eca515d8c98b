using System.Numerics;

namespace Engine;

/// <summary>Turns places along a track into shares from 0 to 1 and back, in any direction.</summary>
static class SliderTrack
{
    public static int Axis(SliderDirection direction) => direction is SliderDirection.LeftToRight or SliderDirection.RightToLeft ? 0 : 1;

    static bool IsBackwards(SliderDirection direction) => direction is SliderDirection.RightToLeft or SliderDirection.TopToBottom;

    /// <summary>Ties a part to the stretch of its parent between two shares, and leaves its other axis alone.</summary>
    public static void Span(RectTransform part, SliderDirection direction, float from, float to)
    {
        if (IsBackwards(direction)) (from, to) = (1 - to, 1 - from);
        int axis = Axis(direction);
        Vector2 min = part.AnchorMin, max = part.AnchorMax;
        min[axis] = from;
        max[axis] = to;
        part.AnchorMin = min;
        part.AnchorMax = max;
    }

    /// <summary>The share of a track at which the pointer is; beyond its ends below 0 or above 1.</summary>
    public static float ShareAt(PointerEvent pointer, RectTransform track, SliderDirection direction)
    {
        int axis = Axis(direction);
        var area = track.Rect;
        float length = area.Size[axis];
        if (length <= 0) return 0;
        float share = (pointer.PositionIn(track)[axis] - area.Min[axis]) / length;
        return IsBackwards(direction) ? 1 - share : share;
    }
}
