using SkiaSharp;

namespace Engine;

/// <summary>What a frame is drawn to: the window's canvas, on the graphics card or on the processor.</summary>
/// <param name="Pixels">Where the surface's pixels lie in memory, if they always lie there.</param>
sealed record DrawTarget(SKCanvas Canvas, bool IsOnGpu, SKSurface? Surface = null, SKPixmap? Pixels = null);
