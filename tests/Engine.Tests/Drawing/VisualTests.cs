using System.Numerics;

namespace Engine.Tests;

public sealed class VisualTests : EngineTest
{
    const string Red = "#FF0000", Blue = "#0000FF", Nothing = "#00000000";

    /// <summary>Blue, with red in the lower left quarter.</summary>
    static Sprite Corner => Paper.Svg("""<path d="M0 0h8v8H0z" fill="#00f"/><path d="M0 4h4v4H0z" fill="#f00"/>""");

    [Theory]
    [InlineData(MaskInteraction.None, Red, Red)]
    [InlineData(MaskInteraction.VisibleInsideMask, Red, Nothing)]
    [InlineData(MaskInteraction.VisibleOutsideMask, Nothing, Red)]
    public void A_mask_affects_only_visuals_that_interact_with_it(MaskInteraction interaction, string under, string beside)
    {
        var camera = Paper.Camera();
        Paper.Put(Paper.Sheet(Red, 4)).MaskInteraction = interaction;
        Paper.Put(Paper.Sheet(Blue), 3, 3);
        var mask = new SceneObject("Mask").AddComponent<SpriteMask>();
        mask.Sprite = Paper.Sheet("#FFFFFF");
        mask.Transform.LocalPosition = new(1, 0, 0);
        Assert.Equal(under, Paper.At(camera, 1, 0));
        Assert.Equal(beside, Paper.At(camera, -1, 0));
        Assert.Equal(Blue, Paper.At(camera, 3, 3));
    }

    /// <summary>The red quarter's place after the tile was mirrored and then turned counter-clockwise.</summary>
    [Theory]
    [InlineData(0, false, -1, -1)]
    [InlineData(90, false, 1, -1)]
    [InlineData(0, true, 1, -1)]
    [InlineData(90, true, 1, 1)]
    public void Tiles_are_mirrored_and_then_turned(float rotation, bool flip, int x, int y)
    {
        var camera = Paper.Camera();
        var map = new SceneObject("Map").AddComponent<TileMap>();
        map.Transform.LocalPosition = new(-0.5f, -0.5f, 0);
        map[new(2, -1)] = new(Corner, rotation, FlipX: flip);
        Assert.Equal(new Int2(2, -1), map.WorldToCell(new(1.6f, -1.4f, 0)));
        Assert.Equal(new Vector3(2, -1, 0), map.CellToWorld(new(2, -1)));
        Assert.Equal(Red, Paper.At(camera, 2 + x * 0.25f, -1 + y * 0.25f));
        Assert.Equal(Blue, Paper.At(camera, 2 - x * 0.25f, -1 + y * 0.25f));
    }

    [Fact]
    public void Borders_keep_their_size_when_a_picture_is_stretched()
    {
        var camera = Paper.Camera();
        var shown = Paper.Put(Paper.Svg("""<path d="M0 0h8v8H0z" fill="#f00"/><path d="M2 2h4v4H2z" fill="#00f"/>""", 4, new(2, 2, 2, 2)));
        shown.DrawMode = SpriteDrawMode.Sliced;
        shown.Size = new(8, 4);
        Assert.Equal(Red, Paper.At(camera, -3.7f, 0));
        Assert.Equal(Blue, Paper.At(camera, -3.3f, 0));
        Assert.Equal(Blue, Paper.At(camera, 3.2f, 1.3f));
        Assert.Equal(Red, Paper.At(camera, 0, 1.7f));
    }

    [Theory]
    [InlineData(0.00001f, 8)]
    [InlineData(0.00001f, 0.00001f)]
    public void A_nearly_empty_bar_does_not_render_an_oversized_picture(float width, float height)
    {
        var bar = Paper.Svg("""<path d="M0 0h8v8H0z" fill="#f00"/>""", 4, new(2, 2, 2, 2));
        using var drawn = new SlicedPicture(new(bar), new(width, height), fillsCentre: true).Render(1, (int)MathF.Ceiling(height));
        Assert.Equal(1, drawn.Width);
    }

    [Theory]
    [InlineData("", null, 0, "#FF0000")]
    [InlineData("Grey", "_Amount", 1, "#363636")]
    [InlineData("Grey", null, 0, "#FF0000")]                // unset settings are 0
    [InlineData("Brightness", "_Brightness", 0.4f, "#660000")]
    [InlineData("Wipe", "_Cutoff", 0, Nothing)]
    [InlineData("Wipe", "_Cutoff", 1, "#FF0000")]
    public void Materials_change_how_a_picture_is_coloured(string shader, string? setting, float value, string seen)
    {
        var camera = Paper.Camera();
        var material = new Material(shader);
        if (setting != null) material.SetFloat(setting, value);
        Paper.Put(Paper.Sheet("#FF0000")).Material = material;
        Assert.Equal(seen, Paper.At(camera, 0, 0));
    }

    [Fact]
    public void A_visual_with_a_missing_picture_or_shader_does_not_affect_the_others()
    {
        var camera = Paper.Camera();
        var lost = Paper.Put(Paper.Sheet(Red));
        var faulty = Paper.Put(Paper.Sheet(Red));
        Paper.Put(Paper.Sheet(Blue), 1);
        EngineObject.Destroy(lost.Sprite!.Picture);
        faulty.Material = new("Wibe");
        Assert.Equal(Nothing, Paper.At(camera, 0, 0));
        Assert.Equal(Blue, Paper.At(camera, 1, 0));
        Assert.Contains("There is no shader called Wibe. Did you mean Wipe?", Assert.Single(Log).Message);
    }

    [Fact]
    public void A_baked_layer_is_repainted_only_when_refreshed()
    {
        var layer = new SceneObject("Layer");
        layer.AddComponent<BakedLayer>();
        var shown = Paper.Put(Paper.Sheet(Red), parent: layer);
        using var screen = new TestScreen();
        Paper.Camera();
        Step();
        Assert.Equal(Red, screen.At(0, 0));         // drawn directly until it is baked
        TestScreen.StepUntilComplete();
        shown.Sprite = Paper.Sheet(Blue);
        Step();
        Assert.Equal(Red, screen.At(0, 0));
        layer.GetComponent<BakedLayer>()!.Refresh();
        Step();
        Assert.Equal(Blue, screen.At(0, 0));
    }

    /// <summary>Whatever a visual left unfinished when it failed must not clip, dim or swallow those after it.</summary>
    sealed class Broken : Visual
    {
        protected internal override void Paint(Painter painter)
        {
            painter.PushOpacity(0);
            painter.BeginMask();
            painter.PushClip(default);
            throw new InvalidOperationException("broken");
        }
    }

    [Fact]
    public void A_visual_that_fails_while_painting_does_not_affect_the_others()
    {
        var camera = Paper.Camera();
        new SceneObject("Broken").AddComponent<Broken>();
        Paper.Put(Paper.Sheet("#0f0"));
        Assert.Equal("#00FF00", Paper.At(camera, 0, 0));
        Assert.Single(Log, line => line.Message.Contains("broken"));
    }

    [Theory]
    [InlineData(400, 100, "#008000", "#FF0000")]        // wider than any screen
    [InlineData(160, 100, "#FF0000", "#FF0000")]
    public void The_backdrop_fills_the_window_beside_the_screen_area(int width, int height, string atTheEdge, string inTheMiddle)
    {
        Paper.Camera().BackgroundColor = Color.Parse("#FF0000");
        (Display.Backdrop, Display.BackdropTint) = (Paper.Sheet("#fff"), Color.Parse("#008000"));
        using var screen = new TestScreen(width, height);
        Step();
        var seen = screen.Picture();
        (Display.Backdrop, Display.BackdropTint) = (null, Color.White);
        Assert.Equal((atTheEdge, inTheMiddle), (seen.GetPixel(3, 50).ToString(), seen.GetPixel(width / 2, 50).ToString()));
        Screen.Resize(1280, 720);
    }
}
