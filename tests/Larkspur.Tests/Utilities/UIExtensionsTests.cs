using System.Numerics;
using Engine;
using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class UIExtensionsTests : LarkspurTest
{
    static RectTransform Rect(string name, SceneObject? parent, float width, float height, float y = 0)
    {
        var rect = new SceneObject(name, parent, isInterface: true).Rect!;
        rect.SizeDelta = new(width, height);
        rect.AnchoredPosition = new(0, y);
        return rect;
    }

    [Theory]
    [InlineData(false, 400, 300, -300)]
    [InlineData(true, 400, 300, -150)]      // the top of the list stays at the top of the view
    [InlineData(true, 60, 10, 0)]           // a short list is centred
    public void A_scroll_view_can_centre_an_element_within_its_edges(bool respectsEdges, float height, float elementAt, float expected)
    {
        var view = new SceneObject("view", isInterface: true);
        view.Rect!.SizeDelta = new(100, 100);
        var scroll = view.AddComponent<ScrollView>();
        scroll.Content = Rect("content", view, 100, height);
        scroll.CenterScrollElement(Rect("element", scroll.Content.Object, 10, 10, elementAt), respectsEdges);
        Assert.Equal(expected, scroll.Content.LocalPosition.Y, 3);
    }

    [Theory]
    [InlineData(SliderDirection.LeftToRight, -25, 0)]
    [InlineData(SliderDirection.TopToBottom, 0, 5)]
    public void A_slider_gives_the_position_where_its_fill_ends(SliderDirection direction, float x, float y)
    {
        var track = Rect("track", null, 100, 20);
        var slider = track.Object.AddComponent<Slider>();
        slider.Direction = direction;
        Assert.Equal(new Vector3(float.NegativeInfinity), slider.GetPositionForProgress(0.25f));
        slider.Fill = Rect("fill", track.Object, 10, 10);
        Assert.Equal(new Vector3(x, y, 0), slider.GetPositionForProgress(0.25f));
    }
}
