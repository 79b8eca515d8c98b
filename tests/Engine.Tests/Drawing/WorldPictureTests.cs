namespace Engine.Tests;

/// <summary>One small picture of everything that can be in the world.</summary>
public sealed class WorldPictureTests : EngineTest
{
    const string Badge = """
        <path d="M4 .5 7.5 4 4 7.5 .5 4Z" fill="#D8174F" stroke="#5C0A2E" stroke-width=".6"/>
        <path d="M2.4 4 4 2.4" stroke="#fff" stroke-width=".7" stroke-linecap="round"/>
        """;
    const string Frame = """<rect x=".4" y=".4" width="7.2" height="7.2" rx="2" fill="#FFEBCF" stroke="#4A3AA6" stroke-width=".8"/>""";

    static readonly Sprite badge = Paper.Svg(Badge), frame = Paper.Svg(Frame, 16, new(3, 3, 3, 3));

    public WorldPictureTests()
    {
        Screen.Resize(480, 270);
        Paper.Camera().BackgroundColor = Color.Parse("#FFFCF4");
        Paper.Put(badge, -7, 3);
        Paper.Put(badge, -5, 3).Transform.LocalRotation = 30;
        Paper.Put(badge, -3, 3).FlipX = true;
        Paper.Put(badge, -1, 3).Color = Color.Parse("#80FFA080");
        Paper.Put(badge, 1, 3).Transform.LocalScale = new(1.5f, 0.75f, 1);
        Paper.Put(badge, 3, 3).Transform.LocalAngles = new(0, 180, 45);
        var grey = new Material("Grey");
        grey.SetFloat("_Amount", 1);
        Paper.Put(badge, 5, 3).Material = grey;
        var panel = Paper.Put(frame, -5.5f, 0.5f);
        (panel.DrawMode, panel.Size) = (SpriteDrawMode.Sliced, new(4, 2));
        var rows = Paper.Put(badge, -1, 0.5f);
        (rows.DrawMode, rows.Size) = (SpriteDrawMode.Tiled, new(2.5f, 2));

        var map = new SceneObject("Map").AddComponent<TileMap>();
        map.Transform.LocalPosition = new(2, -0.6f, 0);
        map.Transform.LocalScale = new(0.73f, 0.73f, 1);        // not a whole number of pixels
        for (int i = 0; i < 12; i++) map[new(i % 4, i / 4)] = new(Paper.Sheet(i % 2 == i / 4 % 2 ? "#42406C" : "#565488"));

        var mask = new SceneObject("Mask").AddComponent<SpriteMask>();
        mask.Sprite = Paper.Svg("""<circle cx="4" cy="4" r="4"/>""", 4);
        mask.Transform.LocalPosition = new(7, 0.5f, 0);
        var seen = Paper.Put(badge, 6.5f, 0.5f);
        seen.Transform.LocalScale = new(2, 2, 1);
        seen.MaskInteraction = MaskInteraction.VisibleInsideMask;

        var line = new SceneObject("Line").AddComponent<LineRenderer>();
        line.Points = [new(-7, -3, 0), new(-5, -2, 0), new(-3, -3.5f, 0), new(-1, -2, 0)];
        (line.StartWidth, line.EndWidth, line.StartColor, line.EndColor) = (0.5f, 0.1f, Color.Parse("#28C95E"), Color.Parse("#1C74EE"));
    }

    public override void Dispose()
    {
        Screen.Resize(1280, 720);
        base.Dispose();
    }

    [Fact]
    public void The_world_matches_its_approved_picture_in_a_photo_and_on_screen()
    {
        var trail = new SceneObject("Trail").AddComponent<TrailRenderer>();
        (trail.PointLifetime, trail.StartWidth, trail.StartColor, trail.EndColor) =
            (1, 0.6f, Color.Parse("#FF8420"), Color.Parse("#FF842000"));
        using var screen = new TestScreen();
        for (int i = 0; i < 12; i++)
        {
            trail.Transform.LocalPosition = new(1 + i * 0.5f, -2.8f + MathF.Sin(i * 0.6f), 0);
            Step(seconds: 0.05f);
        }
        ApprovedPicture.Check(Display.RenderToPicture(), "world");
        ApprovedPicture.Check(screen.Picture(), "world");
    }

    [Fact]
    public void A_trail_fades_and_can_be_cleared()
    {
        var trail = new SceneObject("Trail").AddComponent<TrailRenderer>();
        (trail.PointLifetime, trail.StartWidth, trail.EndWidth, trail.EndColor) = (1, 1, 1, Color.White);
        void Move(float x) { trail.Transform.LocalPosition = new(x, -4, 0); Step(seconds: 0.1f); }
        bool IsSeen(float x) => Display.RenderToPicture().GetPixel((int)(240 + x * 27), 27) == Color.White;
        trail.Color = Color.White;
        Move(0);
        Move(2);
        Assert.True(IsSeen(1));
        Step(12, 0.1f);
        Assert.False(IsSeen(1));
        Move(4);
        trail.Clear();
        Assert.False(IsSeen(3));
    }
}
