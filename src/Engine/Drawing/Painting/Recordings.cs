using SkiaSharp;

namespace Engine;

/// <summary>
/// Renders recorded drawing on another thread. A recording keeps its pictures alive, so the game may release them meanwhile.
/// </summary>
static class Recordings
{
    /// <param name="recording">Disposed of once it has been drawn.</param>
    /// <param name="isUrgent">Draws before returning.</param>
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
