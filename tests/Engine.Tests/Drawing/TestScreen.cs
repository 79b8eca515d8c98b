using SkiaSharp;

namespace Engine.Tests;

/// <summary>A screen without a window, to which each frame is drawn on the processor.</summary>
sealed class TestScreen : IDisposable
{
    readonly SKSurface surface;

    /// <summary>Fills a window of this size, or one of just the screen's.</summary>
    public TestScreen(int width = 0, int height = 0)
    {
        if (width > 0) Screen.Resize(width, height);
        else (width, height) = (Screen.Width, Screen.Height);
        surface = SKSurface.Create(new SKImageInfo(width, height));
        Display.Target = new(surface.Canvas, IsOnGpu: false, surface);
    }

    /// <summary>The colour at a place of the world, seen by the main camera.</summary>
    public string At(float x, float y)
    {
        var at = Camera.Main!.WorldToScreen(new(x, y, 0));
        using var seen = surface.Snapshot();
        using var pixels = seen.PeekPixels();
        return Color.FromSkia(pixels.GetPixelColor((int)at.X, Screen.Height - 1 - (int)at.Y)).ToString();
    }

    /// <summary>Runs frames, in which no time passes, until all that is drawn in the background is seen.</summary>
    public static void StepUntilComplete() => EngineTest.StepUntilReal(() => Display.IsComplete, seconds: 0);

    public BitmapPicture Picture() => new(surface.Snapshot());

    public void Dispose()
    {
        Display.Target = null;
        surface.Dispose();
    }
}
