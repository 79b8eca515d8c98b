using SkiaSharp;

namespace Engine;

/// <summary>
/// Turns recorded drawing into pixels on another thread. A recording keeps the pictures that it shows, so the game may drop them meanwhile.
/// </summary>
static class Recordings
{
    /// <param name="recording">Is freed when it has been drawn.</param>
    /// <param name="isUrgent">Does it within the call.</param>
    /// <param name="blur">How far colours spread, in pixels.</param>
    public static Task<SKImage> Draw(SKPicture recording, int width, int height, bool isUrgent, float blur = 0)
    {
        return isUrgent ? Task.FromResult(Work()) : Background.Run(Work);

        SKImage Work()
        {
            using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul))
                ?? throw new InvalidOperationException($"There is no memory for a picture of {width}x{height} pixels.");
            surface.Canvas.Clear(SKColors.Transparent);
            using (recording) surface.Canvas.DrawPicture(recording);
            if (blur <= 0) return surface.Snapshot();
            using var sharp = surface.Snapshot();
            return BitmapPicture.Blur(sharp, blur);
        }
    }
}
