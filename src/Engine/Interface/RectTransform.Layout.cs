using System.Numerics;

namespace Engine;

public sealed partial class RectTransform
{
    internal bool IsLayoutDue;

    /// <summary>Puts the rectangle at a distance from its parent's left (axis 0) or upper (axis 1) edge.</summary>
    internal void PlaceByLayout(int axis, float start, float size)
    {
        if (anchorMin != Vector2.UnitY || anchorMax != Vector2.UnitY)
        {
            var before = Size;      // the other axis keeps its size until its turn comes
            AnchorMin = AnchorMax = Vector2.UnitY;
            SizeDelta = before;
        }
        var extent = sizeDelta;
        extent[axis] = size;
        SizeDelta = extent;
        var place = anchoredPosition;
        place[axis] = axis == 0 ? start + size * pivot.X : -start - size * (1 - pivot.Y);
        AnchoredPosition = place;
    }
}
