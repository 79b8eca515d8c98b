using System.Numerics;
using SkiaSharp;

namespace Engine.Tests;

/// <summary>A post on a canvas of 100 by 100, with an arm that hangs from its top and a hand at the arm's end.</summary>
public sealed class SkeletonTests : ContentTest
{
    const string Rig = """
        { "class": "SkeletonRig",
          "bones": [{ "name": "root" }, { "name": "arm", "parent": "root" }, { "name": "hand", "parent": "arm" }],
          "slots": [
            { "name": "post", "bone": "root", "groups": ["body"] },
            { "name": "coat", "bone": "root", "groups": ["coat"] },
            { "name": "sleeve", "bone": "arm", "groups": ["coat"], "piece": "sleeve" },
            { "name": "hand", "bone": "hand", "groups": ["hand"], "switch": "hand", "inkOf": "post", "shade": 0.5 }] }
        """;

    const string Motions = """
        { "class": "SkeletonMotions",
          "clips": {
            "out": { "bones": { "arm": -90 }, "switches": { "hand": "open" } },
            "swing": { "bones": { "arm": "0:0 1:-90 2:0" } },
            "calm": { "keeps": ["hand"] },
            "shift": { "cycle": 4, "bones": { "root.x": "0:0 2:10 4:0" } },
            "down": { "replaces": true, "bones": { "arm": 0 } } },
          "animations": { "Rest": "shift", "Out": "out", "Swing": "calm swing", "Shifting": "out shift" },
          "endings": { "_Down": "down" } }
        """;

    const string Figure = """
        { "class": "SkeletonData", "rig": "rig", "motions": "motions", "pictures": { "art": "" },
          "pivots": { "root": "50 100", "arm": "50 20", "hand": "50 60" },
          "unlisted": { "coat": "Coats/" },
          "skins": { "Body": { "parts": "body hand" }, "Uniform": { "parts": "coat.plain", "ink": "#0000FF" } } }
        """;

    static readonly Color red = new(1, 0, 0), green = new(0, 1, 0), blue = new(0, 0, 1);

    public SkeletonTests()
    {
        Draw("body", "M45 20h10v80h-10z");
        Draw("coat.plain", "M40 70h20v20h-20z");
        Draw("coat.long", "M30 70h40v20h-40z");
        Draw("coat.long.sleeve", "M47 20h6v30h-6z");
        Draw("hand", "M48 58h4v4h-4z");
        Draw("hand@open", "M44 54h12v12h-12z");
        Write("rig.json", Rig);
        Write("motions.json", Motions);
        Write("figure.json", Figure);
    }

    void Draw(string name, string shape) => Write($"art/{name}.svg",
        $"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" color="#00FF00"><path fill="currentColor" d="{shape}"/></svg>""");

    static SkeletonAnimation Stand(params string[] skins)
    {
        var figure = new SceneObject("Figure").AddComponent<SkeletonAnimation>();
        (figure.SkeletonData, figure.InitialSkins) = (ContentCatalogue.Load<SkeletonData>("figure"), skins);
        figure.Object.AddComponent<SkeletonRenderer>();
        return figure;
    }

    static Vector2 Place(SkeletonAnimation figure, string bone)
    {
        figure.Skeleton!.Pose(figure.State!);
        return Vector2.Round(figure.Skeleton.PlaceOf(bone));
    }

    /// <summary>The colour at a point in the figure's own space.</summary>
    static Color Seen(float x, float y)
    {
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        (camera.Enabled, camera.OrthographicSize, camera.Transform.Position) = (false, 0.5f, new(x, y, 0));
        return camera.RenderToPicture(1, 1).GetPixel(0, 0);
    }

    [Fact]
    public void Bones_carry_their_children_and_can_be_mirrored_and_blended_between_poses()
    {
        var figure = Stand("Body");
        figure.State!.SetAnimation(0, "Out", loop: true);
        Assert.Equal(new(40, 80), Place(figure, "hand"));      // a new figure is in its pose at once
        Step();
        figure.State.SetAnimation(0, "Out_Down", loop: true).MixDuration = 1;
        Step(2);
        Assert.Equal(new(28, 52), Place(figure, "hand"));

        // Interrupted halfway, it continues from its current pose.
        figure.State.SetAnimation(0, "Out", loop: true);
        Assert.Equal(new(28, 52), Place(figure, "hand"));
        Step(2);
        figure.Skeleton!.ScaleX = -1;
        Assert.Equal(new(-40, 80), Place(figure, "hand"));
    }

    [Fact]
    public void A_cycle_continues_across_animations_and_a_higher_track_overrides_only_its_own_bones()
    {
        var figure = Stand("Body");
        figure.State!.Clock = 0;
        figure.State.SetAnimation(0, "Rest", loop: true);
        Step(4);
        figure.State.SetAnimation(0, "Shifting", loop: true);
        figure.State.SetAnimation(1, "Swing_Down", loop: true);
        Step(4);
        Assert.Equal(new(10, 40), Place(figure, "hand"));
        figure.State.SetEmptyAnimation(1, 0.1f);
        Step(16);
        Assert.Equal(new(50, 80), Place(figure, "hand"));
    }

    [Fact]
    public void An_unseen_one_shot_animation_completes_once_and_keeps_the_switches_it_names()
    {
        var figure = Stand("Body");
        figure.State!.SetAnimation(0, "Out", loop: true);
        int ends = 0;
        figure.State.SetAnimation(0, "Swing", loop: false).Complete += _ => ends++;
        Step(7);
        Assert.Equal(0, ends);
        Step(12);
        Assert.Equal(1, ends);
        Place(figure, "hand");
        Assert.Equal("art/hand@open", figure.Skeleton!.PictureOf(3)!.Address);
        Assert.Contains(
            "Did you mean Swing?", Assert.Throws<ArgumentException>(() => figure.State.SetAnimation(0, "Swimg", false)).Message);
    }

    [Fact]
    public void Slots_can_be_recoloured_and_a_faded_figure_hides_the_body_under_its_clothes()
    {
        var figure = Stand("Body", "Coats/long");
        Assert.Equal(green, Seen(15, 20));
        figure.Skeleton!.Slots[0].Ink = red;
        figure.Skeleton.Slots[1].Ink = blue;
        Assert.Equal((red, blue, "#800000"), (Seen(0, 4), Seen(15, 20), Seen(0, 40).ToString()));

        figure.GetComponent<SkeletonRenderer>()!.Color.a = 0.5f;
        Assert.Equal("#0000FF80", Seen(0, 20).ToString());
        figure.GetComponent<SkeletonRenderer>()!.Color.a = 1;

        var shade = new Material("Brightness");
        figure.Skeleton.Slots[1].Material = shade;
        foreach (var (light, seen) in new[] { (1, "#0000FF"), (0.5f, "#000080") })
        {
            shade.SetFloat("_Brightness", light);
            Assert.Equal((seen, red), (Seen(15, 20).ToString(), Seen(0, 4)));
        }
        figure.Skeleton.Slots[1].Material = null;

        figure.Skeleton.Slots[1].Ink = red;
        figure.Skeleton.SetSkin(figure.SkeletonData!.FindSkin("Uniform"));
        figure.GetComponent<SkeletonRenderer>()!.Brightness = 0.5f;
        Assert.Equal(("#000080", 0), (Seen(0, 20).ToString(), Seen(15, 20).a));
    }

    [Fact]
    public void A_turned_mirrored_dimmed_and_clipped_figure_looks_the_same_in_a_CPU_frame_and_a_photo()
    {
        const int width = 320, height = 240;
        Screen.Resize(width, height);
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        (camera.OrthographicSize, camera.BackgroundColor, camera.Transform.Position) = (30, Color.White, new(-25, 55, 0));
        var figure = Stand("Body", "Coats/long");
        (figure.Skeleton!.ScaleX, figure.Transform.Rotation, figure.Skeleton.Slots[2].Ink) = (-1, 12, red);
        figure.State!.SetAnimation(0, "Out", loop: true);
        figure.GetComponent<SkeletonRenderer>()!.Brightness = 0.6f;
        using var frame = new SKBitmap(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        using var surface = SKSurface.Create(frame.Info, frame.GetPixels(), frame.RowBytes);
        Display.Target = new(surface.Canvas, IsOnGpu: false, surface, frame.PeekPixels());
        try
        {
            Step();
            TestScreen.StepUntilComplete();
        }
        finally { Display.Target = null; }

        using var photo = SKBitmap.FromImage(Display.RenderToPicture().Pixels);
        int Apart(SKColor one, SKColor other) =>
            Math.Abs(one.Red - other.Red) + Math.Abs(one.Green - other.Green) + Math.Abs(one.Alpha - other.Alpha);
        var differences = frame.Pixels.Zip(photo.Pixels, Apart).ToList();
        Assert.InRange(photo.Pixels.Count(pixel => pixel != SKColors.White), 8000, 30000);
        Assert.InRange(differences.Max(), 0, 200);
        Assert.InRange(differences.Count(difference => difference > 4), 0, 2500);       // along the edges only
    }

    [Fact]
    public void A_figure_caches_a_limited_number_of_looks_and_animates_without_allocating()
    {
        var figure = Stand("Body", "Coats/long");
        var renderer = figure.GetComponent<SkeletonRenderer>()!;
        for (int shade = 0; shade < 200; shade++)
        {
            figure.Skeleton!.Slots[1].Ink = new(shade / 200f, 0, 0);
            _ = renderer.LocalBounds;
        }
        Assert.InRange(renderer.LayerCount, 3, 100);

        figure.State!.SetAnimation(0, "Swing", loop: true);
        void Frame()
        {
            figure.State.Update(0.1f);
            _ = renderer.LocalBounds;
        }
        Frame();
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 50; i++) Frame();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    [Theory]
    [InlineData("coat.plain.sleve", "Did you mean sleeve?")]
    [InlineData("body.tall", "No skin of figure.json has \"body.tall\" among its parts, so nobody would see it.")]
    public void The_content_check_reports_a_drawing_that_no_skin_can_use(string name, string fault)
    {
        Assert.Empty(ContentCheck.Run());
        Draw(name, "M47 20h6v30h-6z");
        var found = Assert.Single(ContentCheck.Run());
        Assert.Equal($"art/{name}.svg", found.File);
        Assert.EndsWith(fault, found.Fault);
    }

    [Fact]
    public void The_content_check_reports_a_drawing_whose_size_differs_from_the_others()
    {
        const string Small = """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 50 50"><path d="M15 35h20v10h-20z"/></svg>""";
        Write("art/coat.long.svg", Small);
        var fault = Assert.Single(ContentCheck.Run());
        Assert.Equal("art/coat.long.svg: It measures 50 x 50, and the other drawings 100 x 100.", fault.Message);
    }

    [Theory]
    [InlineData("figure", "coat.plain", "coat.plane", "has no pictures of \"coat.plane\". Did you mean coat.plain?")]
    [InlineData("figure", ", \"hand\": \"50 60\"", "", "The bone hand has no position")]
    [InlineData("motions", "\"arm\": -90", "\"arn\": -90", "no bone \"arn\". Did you mean arm?")]
    [InlineData("motions", "\"open\"", "\"opne\"", "\"opne\"")]
    [InlineData("motions", "1:-90 2:0", "2:-90 1:0", "in order of time")]
    [InlineData("motions", "calm swing", "calm swig", "no clip \"swig\"")]
    [InlineData("motions", "\"arm\": -90", "\"arm\": \"\"", "has no keys for arm")]
    [InlineData("motions", "\"arm\": -90", "\"arm\": {}", "has no keys for arm")]
    [InlineData("rig", "\"parent\": \"root\"", "\"parent\": \"hand\"", "must come after its parent")]
    public void A_mistake_in_a_skeletons_files_is_named_in_the_error(string file, string right, string wrong, string fault)
    {
        Write($"{file}.json", File.ReadAllText(Path.Combine(Folder, $"{file}.json")).Replace(right, wrong));
        Assert.Contains(fault, Assert.Throws<ContentException>(() => ContentCatalogue.Load<SkeletonData>("figure")).Message);
    }
}
