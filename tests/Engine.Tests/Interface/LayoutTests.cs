using System.Numerics;

namespace Engine.Tests;

public sealed class LayoutTests : EngineTest
{
    readonly RectTransform box;

    public LayoutTests()
    {
        box = Rect("box", null, 400, 300);
        box.Pivot = new(0, 1);      // positions below are relative to the top left corner
    }

    static RectTransform Rect(string name, RectTransform? parent, float width, float height)
    {
        var rect = new SceneObject(name, parent?.Object, isInterface: true).Rect!;
        rect.SizeDelta = new(width, height);
        return rect;
    }

    /// <summary>Left, top, width and height of a child, from the box's top left corner.</summary>
    string At(RectTransform rect)
    {
        var corners = new Vector3[4];
        rect.GetWorldCorners(corners);
        var upperLeft = box.InverseTransformPoint(corners[1]);
        return FormattableString.Invariant(
            $"{MathF.Round(upperLeft.X, 2) + 0} {MathF.Round(-upperLeft.Y, 2) + 0} {rect.Size.X:0.##} {rect.Size.Y:0.##}");
    }

    [Theory]
    [InlineData(false, false, ChildAlignment.UpperLeft, "10 20 100 50", "10 80 60 30")]
    [InlineData(false, false, ChildAlignment.LowerRight, "290 210 100 50", "330 270 60 30")]
    [InlineData(false, true, ChildAlignment.UpperLeft, "10 20 100 50", "10 175 60 30")]     // each gets half of the spare 190
    [InlineData(true, true, ChildAlignment.UpperLeft, "10 20 380 135", "10 165 380 135")]
    public void A_column_lays_out_its_children_as_soon_as_their_place_is_read(
        bool controls, bool expands, ChildAlignment alignment, string first, string second)
    {
        var column = box.Object.AddComponent<VerticalLayoutGroup>();
        column.Padding = new(10, 20, 10, 0);
        column.Spacing = 10;
        (column.ControlsWidth, column.ControlsHeight) = (controls, controls);
        (column.ExpandsWidth, column.ExpandsHeight) = (controls, expands);
        column.ChildAlignment = alignment;
        var a = Rect("a", box, 100, 50);
        var hidden = Rect("hidden", box, 500, 500);
        hidden.Object.SetActive(false);
        var b = Rect("b", box, 60, 30);
        Assert.Equal((first, second), (At(a), At(b)));
    }

    /// <summary>Parents are activated before their children, so positions may be read while only some of them are active.</summary>
    [Fact]
    public void An_element_that_ignores_the_layout_stays_in_place_while_the_screen_activates()
    {
        box.Object.SetActive(false);
        box.Object.AddComponent<VerticalLayoutGroup>();
        Rect("asking", box, 100, 50).Object.AddComponent<PlaceReader>();
        var apart = Rect("apart", box, 60, 30);
        apart.Object.AddComponent<LayoutElement>().IgnoresLayout = true;
        string before = At(apart);
        box.Object.SetActive(true);
        Assert.Equal(before, At(apart));
    }

    sealed class PlaceReader : Component
    {
        protected internal override void OnEnable() => _ = Transform.LocalPosition;
    }

    sealed class MeasuringElement : Component, ILayoutElement
    {
        public int Times;

        public LayoutWish GetWish(int axis)
        {
            Times++;
            return new(Preferred: 10);
        }
    }

    [Fact]
    public void Children_added_one_after_another_are_laid_out_in_one_pass()
    {
        box.Object.AddComponent<VerticalLayoutGroup>().ControlsHeight = true;
        var first = Rect("first", box, 10, 10).Object.AddComponent<MeasuringElement>();
        _ = box.Size;
        int once = first.Times;
        var template = new SceneObject("more", isInterface: true);
        for (int i = 0; i < 20; i++) template.Instantiate(box.Object);
        _ = box.Size;
        Assert.Equal(2 * once, first.Times);
    }

    [Fact]
    public void A_row_shares_spare_width_by_flexibility_and_shrinks_towards_minimum_widths()
    {
        var row = box.Object.AddComponent<HorizontalLayoutGroup>();
        (row.ControlsWidth, row.ControlsHeight) = (true, true);
        var a = Wishing("a", min: 50, preferred: 100, flexible: 1);
        var b = Wishing("b", min: 100, preferred: 200, flexible: 3);
        Assert.Equal(("0 0 125 0", "125 0 275 0"), (At(a), At(b)));

        box.SizeDelta = new(225, 300);      // halfway between minimum and preferred
        Assert.Equal(("0 0 75 0", "75 0 150 0"), (At(a), At(b)));

        b.SetAsFirstSibling();
        Assert.Equal("150 0 75 0", At(a));

        b.Object.GetComponent<LayoutElement>()!.IgnoresLayout = true;
        Assert.Equal("0 0 225 0", At(a));
    }

    RectTransform Wishing(string name, float min, float preferred, float flexible)
    {
        var rect = Rect(name, box, 10, 10);
        var wish = rect.Object.AddComponent<LayoutElement>();
        (wish.MinWidth, wish.PreferredWidth, wish.FlexibleWidth) = (min, preferred, flexible);
        return rect;
    }

    [Fact]
    public void A_container_resizes_to_its_content_and_its_parent_adjusts()
    {
        box.Object.AddComponent<VerticalLayoutGroup>().Spacing = 5;
        var list = Rect("list", box, 100, 1);
        list.Object.AddComponent<VerticalLayoutGroup>();
        list.Object.AddComponent<ContentSizeFitter>().Vertical = SizeFit.Preferred;
        var below = Rect("below", box, 100, 20);
        Assert.Equal("0 5 100 20", At(below));

        var row = Rect("row", list, 100, 40);
        Rect("another", list, 100, 40);
        Assert.Equal("0 85 100 20", At(below));
        EngineObject.Destroy(row.Object);
        Assert.Equal("0 45 100 20", At(below));
    }

    [Theory]
    [InlineData(0, 7, "0 0 90 40", "200 0 90 40", "0 50 90 40")]       // as many as fit: 4
    [InlineData(2, 4, "0 0 90 40", "0 50 90 40", "0 100 90 40")]
    public void A_grid_fills_rows_from_the_upper_left(int columns, int count, string first, string third, string fifth)
    {
        var grid = box.Object.AddComponent<GridLayoutGroup>();
        (grid.CellSize, grid.Spacing, grid.Columns) = (new(90, 40), new(10, 10), columns);
        var cells = Enumerable.Range(0, Math.Max(count, 5)).Select(i => Rect($"{i}", box, 1, 1)).ToList();
        Assert.Equal((first, third, fifth), (At(cells[0]), At(cells[2]), At(cells[4])));
    }

    [Fact]
    public void A_picture_keeps_its_aspect_ratio_when_fitting_or_covering_its_parent()
    {
        var picture = Rect("picture", box, 10, 10);
        var fitter = picture.Object.AddComponent<AspectRatioFitter>();
        (fitter.Ratio, fitter.Mode) = (2, AspectMode.FitInParent);
        Assert.Equal(new(400, 200), picture.Size);
        fitter.Mode = AspectMode.CoverParent;
        Assert.Equal(new(600, 300), picture.Size);
    }

    [Fact]
    public void A_screen_at_rest_allocates_nothing()
    {
        box.Object.AddComponent<VerticalLayoutGroup>();
        for (int i = 0; i < 50; i++) Rect("row", box, 100, 10);
        Step(3);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Step(10);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
