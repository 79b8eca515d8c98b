using SkiaSharp;

namespace Engine.Tests;

/// <summary>An off-screen surface to which each frame is rendered on the CPU.</summary>
sealed class TestScreen : IDisposable
{
    readonly SKSurface surface;

    /// <summary>Fills a window of this size, or of the screen's by default.</summary>
    public TestScreen(int width = 0, int height = 0)
    {
        if (width > 0) Screen.Resize(width, height);
        else (width, height) = (Screen.Width, Screen.Height);
        surface = SKSurface.Create(new SKImageInfo(width, height));
        Display.Target = new(surface.Canvas, IsOnGpu: false, surface);
    }

    /// <summary>The colour that the main camera sees at a point in the world.</summary>
    public string At(float x, float y)
    {
        var at = Camera.Main!.WorldToScreen(new(x, y, 0));
        using var seen = surface.Snapshot();
        using var pixels = seen.PeekPixels();
        return Color.FromSkia(pixels.GetPixelColor((int)at.X, Screen.Height - 1 - (int)at.Y)).ToString();
    }

    /// <summary>Runs frames without advancing time, until everything drawn in the background has appeared.</summary>
    public static void StepUntilComplete() => EngineTest.StepUntilReal(() => Display.IsComplete, seconds: 0);

    public BitmapPicture Picture() => new(surface.Snapshot());

    public void Dispose()
    {
        Display.Target = null;
        surface.Dispose();
    }
}
