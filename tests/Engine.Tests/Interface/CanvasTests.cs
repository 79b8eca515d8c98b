using System.Numerics;

namespace Engine.Tests;

public sealed class CanvasTests : EngineTest
{
    readonly Camera main, overlay;
    readonly Canvas canvas;

    public CanvasTests()
    {
        Screen.Resize(1920, 1080);
        main = Camera("main", Layer.All & ~Layer.UI);
        main.Object.Tag = Engine.Camera.MainTag;
        overlay = Camera("overlay", Layer.UI);
        (overlay.FollowsMain, overlay.Clear, overlay.Order) = (true, CameraClear.Depth, 1);
        var holder = new SceneObject("canvas", isInterface: true) { Layer = Layer.UI };
        canvas = holder.AddComponent<Canvas>();
        holder.AddComponent<CanvasScaler>();
    }

    static Camera Camera(string name, Layer layers)
    {
        var camera = new SceneObject(name).AddComponent<Camera>();
        camera.Layers = layers;
        return camera;
    }

    T Add<T>(string place, SceneObject? parent = null) where T : Component, new()
    {
        var made = new SceneObject("part", parent ?? canvas.Object, isInterface: true);
        made.Rect!.Place(place);
        return made.AddComponent<T>();
    }

    Image Box(string place, Color color, SceneObject? parent = null)
    {
        var box = Add<Image>(place, parent);
        box.Color = color;
        return box;
    }

    string ColorAt(float x, float y)
    {
        var picture = Display.RenderToPicture();
        string color = picture.GetPixel((int)x, (int)y).ToString();
        EngineObject.Destroy(picture);
        return color;
    }

    [Theory]
    [InlineData(1920, 1080, 1920, 1080)]
    [InlineData(960, 540, 1920, 1080)]
    [InlineData(1440, 1080, 1663, 1247)]
    [InlineData(2520, 1080, 2200, 943)]
    public void A_canvas_scales_to_fill_every_screen_size(int width, int height, int unitsAcross, int unitsUp)
    {
        Screen.Resize(width, height);
        var size = canvas.Object.Rect!.Size;
        Assert.Equal((unitsAcross, unitsUp), ((int)MathF.Round(size.X), (int)MathF.Round(size.Y)));
        var corner = Box("top-right 0 0 10x10", Color.White).Object.Rect!;
        var corners = new Vector3[4];
        corner.GetWorldCorners(corners);
        Assert.True(Vector2.Distance(new(width, height), overlay.WorldToScreen(corners[2])) < 0.05f);
    }

    [Fact]
    public void Widgets_have_world_positions_and_follow_the_main_camera()
    {
        var box = Box("center 108 216 100x100", Color.White);
        Assert.True(Vector3.Distance(new(1, 2, 0), box.Transform.Position) < 1e-4f);     // a cell is 108 units

        main.Transform.Position = new(10, 20, -10);
        main.OrthographicSize = 10;
        Step();
        Assert.True(Vector3.Distance(new(12, 24, 0), box.Transform.Position) < 1e-4f);

        canvas.GetComponent<CanvasScaler>()!.Enabled = false;
        Screen.Resize(960, 540);
        Assert.Equal(new(960, 540), canvas.Object.Rect!.Size);
    }

    [Fact]
    public void A_world_canvas_stays_in_place_when_the_camera_moves()
    {
        var sign = new SceneObject("sign", isInterface: true);
        var board = sign.AddComponent<Canvas>();
        board.Mode = CanvasMode.World;
        sign.Transform.Position = new(2, 1, 0);
        sign.Transform.LocalScale = new(0.01f);
        var face = Box("fill", new(1, 0, 0), sign).Object;
        Assert.Equal("#FF0000", ColorAt(960 + 216, 540 + 108));
        main.Transform.Position = new(2, 1, 0);
        Step();
        Assert.Equal("#FF0000", ColorAt(960, 540));
        Assert.Same(face, Canvases.HitTest(new(960 + 50, 540), out _));
        Assert.Null(Canvases.HitTest(new(960 + 60, 540), out _));
    }

    [Fact]
    public void Groups_dim_their_content_and_masks_clip_it_and_nested_canvases_sort_on_their_own()
    {
        var red = new Color(1, 0, 0);
        var panel = Add<RectMask>("center 0 0 200x200").Object;
        var group = panel.AddComponent<CanvasGroup>();
        Box("center 100 0 200x100", red, panel);
        Assert.Equal(("#FF0000", "#000000"), (ColorAt(1050, 540), ColorAt(1070, 540)));
        group.Alpha = 0.5f;
        Assert.Equal("#800000", ColorAt(1050, 540));

        var apart = Add<Canvas>("center 0 0 150x150", panel);
        apart.OverridesSorting = true;
        apart.SortingOrder = 5;
        Box("fill", new(0, 0, 1), apart.Object);
        Box("center 0 0 300x300", new(0, 1, 0));     // later in the tree, but below the canvas with the higher order
        group.Alpha = 1;
        Assert.Equal(("#0000FF", "#00FF00"), (ColorAt(960, 540), ColorAt(1050, 540)));

        Assert.Same(apart.Transform.GetChild(0).Object, Canvases.HitTest(new(960, 540), out _));
        apart.SortingOrder = -5;
        Assert.Equal(("#00FF00", "part"), (ColorAt(960, 540), Canvases.HitTest(new(960, 540), out _)!.Name));
    }

    [Fact]
    public void The_pointer_hits_the_topmost_widget_unless_a_group_or_cutout_lets_it_through()
    {
        var below = Box("center 0 0 400x400", Color.White).Object;
        var cover = Add<CutoutOverlay>("fill");
        var hole = Add<RectMask>("center 100 0 100x100").Object;
        cover.Cutouts.Add(hole.Rect!);
        Assert.Same(cover.Object, Canvases.HitTest(new(960, 540), out _));
        Assert.Same(below, Canvases.HitTest(new(1060, 540), out _));
        hole.SetActive(false);
        Assert.Same(cover.Object, Canvases.HitTest(new(1060, 540), out _));
        var group = cover.Object.AddComponent<CanvasGroup>();
        group.Alpha = 0;
        Assert.Same(cover.Object, Canvases.HitTest(new(960, 540), out _));
        group.BlocksPointer = false;
        Assert.Same(below, Canvases.HitTest(new(960, 540), out _));
        Assert.False(InterfaceInput.IsOverInterface(new(100, 100)));
    }

    public override void Dispose()
    {
        base.Dispose();
        Screen.Resize(1280, 720);
        GC.SuppressFinalize(this);
    }
}
