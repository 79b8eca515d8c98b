using System.Numerics;
using SkiaSharp;

namespace Engine.Tests;

/// <summary>When pictures are rasterised, and when their pixels are released.</summary>
public sealed class RasterTests : EngineTest
{
    const string Red = "#FF0000", Black = "#000000";

    /// <summary>A red drawing that takes as long as the test wants.</summary>
    sealed class SlowPicture : Picture
    {
        public readonly ManualResetEventSlim MayEnd = new();
        public int TimesDrawn;

        public override Vector2 Size => new(108);

        public override bool IsVector => true;

        internal override SKImage Render(int width, int height)
        {
            Interlocked.Increment(ref TimesDrawn);
            if (!MainThread.IsCurrent) MayEnd.Wait(TimeSpan.FromSeconds(20));
            using var surface = SKSurface.Create(new SKImageInfo(width, height));
            surface.Canvas.Clear(SKColors.Red);
            return surface.Snapshot();
        }
    }

    [Theory]
    [InlineData(false, 1, false)]
    [InlineData(false, 0.2f, true)]
    [InlineData(true, 1, true)]
    public void A_new_picture_does_not_delay_frames_while_it_is_covered_or_faint(bool isCovered, float opacity, bool isLate)
    {
        using var screen = new TestScreen(200, 150);
        var picture = new SlowPicture();
        Paper.Camera();
        var shown = Paper.Put(new(picture));
        (Display.IsCovered, shown.Color) = (isCovered, Color.White.WithAlpha(opacity));
        Step(3);
        Assert.Equal((isLate ? Black : Red, !isLate), (screen.At(0, 0), Display.IsComplete));

        // Once its absence would show, it is drawn, however long that takes, and work in progress isn't thrown away.
        picture.MayEnd.Set();
        (Display.IsCovered, shown.Color) = (false, Color.White);
        Step();
        Assert.Equal((Red, true, 1), (screen.At(0, 0), Display.IsComplete, picture.TimesDrawn));
    }

    [Fact]
    public void An_activated_group_appears_as_a_whole_without_delaying_frames()
    {
        using var screen = new TestScreen(200, 150);
        Paper.Camera();
        var canvas = new SceneObject("canvas", isInterface: true).AddComponent<Canvas>();
        var group = new SceneObject("group", canvas.Object, isInterface: true).AddComponent<CanvasGroup>();
        var picture = new SlowPicture();
        foreach (var sprite in (Sprite[])[Paper.Sheet(Red), new(picture)])
        {
            var image = new SceneObject("image", group.Object, isInterface: true).AddComponent<Image>();
            (image.Sprite, image.Object.Rect!.SizeDelta) = (sprite, new(400));
        }
        Step(3);
        Assert.Equal((Black, false), (screen.At(0, 0), Display.IsComplete));

        picture.MayEnd.Set();
        StepUntilReal(() => Display.IsComplete);
        Assert.Equal((Red, 1), (screen.At(0, 0), picture.TimesDrawn));
    }

    [Fact]
    public void A_screen_cover_can_open_even_if_a_picture_changes_every_frame()
    {
        using var screen = new TestScreen(200, 150);
        Paper.Camera();
        var shown = Paper.Put(Paper.Sheet(Red));
        Display.IsCovered = true;
        int frames = 0;
        do
        {
            shown.Sprite = Paper.Sheet(Red);
            Step();
        }
        while (!Display.IsComplete && ++frames < 100);
        Assert.InRange(frames, 1, 60);
    }

    [Fact]
    public void Pictures_no_longer_shown_free_their_memory_for_new_ones()
    {
        using var screen = new TestScreen(800, 600);
        Paper.Camera();
        var lasting = new SlowPicture();
        Paper.Put(new(lasting));
        var changing = Paper.Put(Paper.Sheet(Red));
        for (int i = 0; i < 60; i++)
        {
            changing.Sprite = Paper.Sheet(Red, units: 10);
            Step(5);
        }
        Assert.InRange(Rasters.Bytes, Rasters.MostBytes / 2, Rasters.MostBytes * 9 / 8);
        Assert.Equal(1, lasting.TimesDrawn);
    }
}
