namespace Engine.Tests;

public sealed class DrawingOrderTests : EngineTest
{
    const string Red = "#FF0000", Blue = "#0000FF";

    /// <summary>Red comes first in the tree; each case says what else differs, and which colour ends up on top.</summary>
    [Theory]
    [InlineData(SortingLayer.Default, 0, 0, Blue)]
    [InlineData(SortingLayer.Default, 0, -1, Red)]      // nearer
    [InlineData(SortingLayer.Default, 1, 9, Red)]       // order before depth
    [InlineData(SortingLayer.PFX, -5, 9, Red)]          // layer before order
    [InlineData(SortingLayer.Background, 5, -9, Blue)]
    public void Visuals_are_sorted_by_layer_then_order_then_depth_then_hierarchy(SortingLayer layer, int order, float depth, string above)
    {
        var camera = Paper.Camera();
        var red = Paper.Put(Paper.Sheet(Red));
        Paper.Put(Paper.Sheet(Blue));
        (red.SortingLayer, red.SortingOrder) = (layer, order);
        red.Transform.LocalPosition = new(0, 0, depth);
        Assert.Equal(above, Paper.At(camera, 0, 0));
    }

    [Fact]
    public void A_sorting_group_is_sorted_as_a_unit()
    {
        var camera = Paper.Camera();
        var group = new SceneObject("Group");
        Paper.Put(Paper.Sheet(Red, 2), parent: group).SortingOrder = 50;
        Paper.Put(Paper.Sheet("#FFFF00"), parent: group);
        Paper.Put(Paper.Sheet(Blue), 0.5f).SortingOrder = 1;
        Assert.Equal(Red, Paper.At(camera, 0.2f, 0));
        group.AddComponent<SortingGroup>();
        Assert.Equal(Blue, Paper.At(camera, 0.2f, 0));
        Assert.Equal(Red, Paper.At(camera, -0.3f, 0));
    }

    [Fact]
    public void A_camera_draws_only_its_layers_on_a_transparent_background()
    {
        var camera = Paper.Camera();
        camera.Layers = Layer.UI;
        var red = Paper.Put(Paper.Sheet(Red));
        Assert.Equal("#00000000", Paper.At(camera, 0, 0));
        red.Object.Layer = Layer.UI;
        Assert.Equal(Red, Paper.At(camera, 0, 0));
    }
}
