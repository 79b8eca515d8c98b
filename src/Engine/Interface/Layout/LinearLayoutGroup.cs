namespace Engine;

/// <summary>Arranges children one after another. By default they keep their sizes, with no space between them.</summary>
public abstract class LinearLayoutGroup : LayoutGroup
{
    float spacing;
    bool controlsWidth, controlsHeight, expandsWidth, expandsHeight, isReversed;

    public float Spacing { get => spacing; set => Change(ref spacing, value); }

    /// <summary>Whether children get the width they would like, instead of keeping theirs.</summary>
    public bool ControlsWidth { get => controlsWidth; set => Change(ref controlsWidth, value); }

    public bool ControlsHeight { get => controlsHeight; set => Change(ref controlsHeight, value); }

    /// <summary>Whether spare space is shared among all children, even those that don't ask for any.</summary>
    public bool ExpandsWidth { get => expandsWidth; set => Change(ref expandsWidth, value); }

    public bool ExpandsHeight { get => expandsHeight; set => Change(ref expandsHeight, value); }

    /// <summary>Whether the last child comes first.</summary>
    public bool IsReversed { get => isReversed; set => Change(ref isReversed, value); }

    private protected abstract int MainAxis { get; }

    public override LayoutWish GetWish(int axis)
    {
        Gather();
        float min = 0, preferred = 0, flexible = 0;
        foreach (var child in Placed)
        {
            var wish = WishOf(child, axis);
            if (axis == MainAxis)
            {
                min += wish.Min;
                preferred += wish.Preferred;
                flexible += wish.Flexible;
            }
            else
            {
                min = Math.Max(min, wish.Min);
                preferred = Math.Max(preferred, wish.Preferred);
                flexible = Math.Max(flexible, wish.Flexible);
            }
        }
        float around = PaddingAlong(axis) + (axis == MainAxis ? Math.Max(0, Placed.Count - 1) * spacing : 0);
        return new(min + around, preferred + around, flexible);
    }

    internal override void Arrange(int axis)
    {
        Gather();
        if (axis == MainAxis) ArrangeAlong(axis); else ArrangeAcross(axis);
    }

    void ArrangeAlong(int axis)
    {
        float min = 0, preferred = 0, flexible = 0;
        foreach (var child in Placed)
        {
            var wish = WishOf(child, axis);
            min += wish.Min;
            preferred += wish.Preferred;
            flexible += wish.Flexible;
        }
        float between = Math.Max(0, Placed.Count - 1) * spacing;
        float room = OwnRect.Size[axis] - PaddingAlong(axis) - between;
        // If space is short, children shrink towards their minimum sizes; spare space goes to the flexible ones.
        float share = preferred > min ? Math.Clamp((room - min) / (preferred - min), 0, 1) : 1;
        float spare = room > preferred && flexible > 0 ? (room - preferred) / flexible : 0;
        float at = StartOf(axis, spare > 0 ? room + between : min + (preferred - min) * share + between);
        for (int i = 0; i < Placed.Count; i++)
        {
            var child = Placed[isReversed ? Placed.Count - 1 - i : i];
            var wish = WishOf(child, axis);
            float slot = wish.Min + (wish.Preferred - wish.Min) * share + wish.Flexible * spare;
            PutIn(child, axis, at, slot);
            at += slot + spacing;
        }
    }

    void ArrangeAcross(int axis)
    {
        float room = OwnRect.Size[axis] - PaddingAlong(axis);
        foreach (var child in Placed)
        {
            var wish = WishOf(child, axis);
            float slot = Math.Clamp(room, wish.Min, wish.Flexible > 0 ? Math.Max(room, wish.Min) : wish.Preferred);
            PutIn(child, axis, StartOf(axis, slot), slot);
        }
    }

    void PutIn(RectTransform child, int axis, float at, float slot)
    {
        if (Controls(axis)) { child.PlaceByLayout(axis, at, slot); return; }
        float size = OwnSize(child, axis);
        child.PlaceByLayout(axis, at + (slot - size) * AlignmentShare(axis), size);
    }

    LayoutWish WishOf(RectTransform child, int axis)
    {
        LayoutWish wish;
        if (Controls(axis)) wish = LayoutWish.Of(child, axis);
        else
        {
            float size = OwnSize(child, axis);
            wish = new(size, size, 0);
        }
        return Expands(axis) ? wish with { Flexible = Math.Max(wish.Flexible, 1) } : wish;
    }

    bool Controls(int axis) => axis == 0 ? controlsWidth : controlsHeight;

    bool Expands(int axis) => axis == 0 ? expandsWidth : expandsHeight;
}

/// <summary>Places children in a row, from left to right.</summary>
public sealed class HorizontalLayoutGroup : LinearLayoutGroup
{
    private protected override int MainAxis => 0;
}

/// <summary>Places children in a column, from top to bottom.</summary>
public sealed class VerticalLayoutGroup : LinearLayoutGroup
{
    private protected override int MainAxis => 1;
}
